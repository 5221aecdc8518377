/**
 * Holds the open connections to the two save databases, which all code shares. Both must be closed before a database file is
 * replaced.
 */
import type { Database } from 'better-sqlite3';
import type { SaveName } from './saveFiles.ts';

/** The connection to each database, or null while it is closed. Only code that opens or closes a database changes this. */
export type SaveDatabaseConnections = Record<SaveName, Database | null>;

export const createSaveConnections = (): SaveDatabaseConnections => ({ 'game_state.db': null, 'flight_log.db': null });

/** Closes both databases. They are opened and upgraded again when they are next used. */
export const closeSaveConnections = (connections: SaveDatabaseConnections): void => {
  closeSaveConnection(connections, 'game_state.db');
  closeSaveConnection(connections, 'flight_log.db');
};

export const closeSaveConnection = (connections: SaveDatabaseConnections, name: SaveName): void => {
  const db = connections[name];
  connections[name] = null;
  if (!db?.open) return;
  try {
    db.pragma('wal_checkpoint(TRUNCATE)');
  } catch {
    // If the `-wal` file can't be emptied here, `close` tries it once more.
  }
  try {
    db.close();
  } catch {
    // Even if closing fails, the program no longer uses this connection, which is all that the caller needs.
  }
};
