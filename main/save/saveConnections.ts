/** The two save databases while they are open. Whoever replaces a file closes both first: others may hold them. */
import type { Database } from 'better-sqlite3';
import type { SaveName } from './saveFiles.ts';

/** Null where closed. The openers fill them, everybody else reads. */
export type SaveConnections = Record<SaveName, Database | null>;

export const createSaveConnections = (): SaveConnections => ({ 'game_state.db': null, 'flight_log.db': null });

/** The next use opens them again, with every upgrade. */
export const closeSaveConnections = (connections: SaveConnections): void => {
  closeSaveConnection(connections, 'game_state.db');
  closeSaveConnection(connections, 'flight_log.db');
};

export const closeSaveConnection = (connections: SaveConnections, name: SaveName): void => {
  const db = connections[name];
  connections[name] = null;
  if (!db?.open) return;
  try {
    db.pragma('wal_checkpoint(TRUNCATE)');
  } catch {
    // Closing tries once more.
  }
  try {
    db.close();
  } catch {
    // Nobody can use it any more, and that was the aim.
  }
};
