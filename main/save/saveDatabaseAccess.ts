/** Opens, upgrades and seals the player's one save. All other code gets its two databases from here. */
import { existsSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { isDamageError } from './judgeSaveDamage.ts';
import { type LegacyMoveOutcome, migrateLegacySlot1IfNeeded } from './legacySave.ts';
import { runOrThrowFileUnavailable } from './makeFilesAccessible.ts';
import { detectSaveOfNewerVersion } from './newerSaveVersion.ts';
import type { SaveCipher } from './saveCipher.ts';
import { closeSaveConnection, createSaveConnections, type SaveDatabaseConnections } from './saveDatabaseConnections.ts';
import { flushEachCommit, openSaveFileReadWrite, type SaveName } from './saveFiles.ts';
import { ensureSaveDirReady, repairDatabase } from './saveFolder.ts';
import { migrateCanonicalSave } from './saveMigration.ts';
import { checkSaveSchemaVersion, noteSaveSchemaVersion } from './saveSchemaVersion.ts';
import { ensureUserStatusSchema } from './schema/playerAndCompanyColumns.ts';
import { encryptCanonicalSaveFiles } from './sealing.ts';
import { upgradeFlightLog } from './upgradeFlightLog.ts';
import { upgradeGameState } from './upgradeGameState.ts';

interface SaveDatabaseAccessOptions {
  readonly userData: string;
  readonly cipher: SaveCipher;
  /** Returns the path of a database that comes with the program, such as an empty save. */
  readonly getMasterDbPath: (name: string) => string;
  /** Opens the catalogue of employees. */
  readonly getMasterEmployeesDb: () => Database;
  /** Throws once the save has been sealed. */
  readonly refuseWhenSealed: () => void;
}

export interface SaveDatabaseAccess {
  readonly saveDir: string;
  readonly cipher: SaveCipher;
  /** The open connections, for code that must not open a database, or has to close both. */
  readonly connections: SaveDatabaseConnections;
  getSaveDbPath(name: SaveName): string;
  /**
   * The first call opens and upgrades the database, and later calls share the connection. To be called again after every `await`:
   * the database may have been closed.
   */
  getGameStateDb(): Database;
  getFlightLogDb(): Database;
  /**
   * Throws once the save has been sealed. To be called before writing an unsealed file into the save folder: the next start would
   * take it for the newest save.
   */
  refuseWhenSealed(): void;
  migrateLegacySlot1IfNeeded(): LegacyMoveOutcome;
  ensureCanonicalSaveDir(): void;
  /**
   * Opens a separate connection, for corrections that run before the game state is opened. Returns null when there is no save.
   */
  openSlotGameStateDb(): Database | null;
  /** Seals both databases, opened or not. */
  finalizeAllSaves(): void;
}

export const createSaveDatabaseAccess = (options: SaveDatabaseAccessOptions): SaveDatabaseAccess => {
  const { userData, cipher, refuseWhenSealed, getMasterDbPath, getMasterEmployeesDb } = options;
  const saveDir = path.join(userData, 'save');
  const connections = createSaveConnections();
  const place = { saveDir, cipher, connections };
  const getSaveDbPath = (name: SaveName): string => path.join(saveDir, name);

  const ensureCanonicalSaveDir = (): void => {
    refuseWhenSealed();
    ensureSaveDirReady(saveDir, { cipher, getMasterDbPath, isOpen: (name) => connections[name] !== null });
  };

  const refuseLaterSave = (): void => {
    const problem = connections['game_state.db'] ? null : detectSaveOfNewerVersion(getSaveDbPath('game_state.db'));
    if (!problem) return;
    console.error(problem.message);
    throw problem;
  };

  /** Returns the shared connection, or opens and upgrades the database. */
  const open = (name: SaveName, upgrade: (db: Database) => void): Database => {
    refuseWhenSealed();
    const shared = connections[name];
    if (shared) return shared;
    ensureCanonicalSaveDir();
    refuseLaterSave();
    try {
      return openAndUpgrade(name, upgrade);
    } catch (error) {
      if (!isDamageError(error)) throw error;
      // The earlier checks don't find all damage. If it weren't mended here, the same error would come back at every start.
      runOrThrowFileUnavailable(getSaveDbPath(name), () => repairDatabase(place, name, true));
      return openAndUpgrade(name, upgrade);
    }
  };

  const openAndUpgrade = (name: SaveName, upgrade: (db: Database) => void): Database =>
    runOrThrowFileUnavailable(getSaveDbPath(name), () => {
      const db = openSaveFileReadWrite(getSaveDbPath(name));
      connections[name] = db;
      try {
        flushEachCommit(db);
        upgrade(db);
        return connections[name] ?? db;
      } catch (error) {
        closeSaveConnection(connections, name);
        throw error;
      }
    });

  return {
    ...place,
    getSaveDbPath,
    refuseWhenSealed,
    ensureCanonicalSaveDir,
    getGameStateDb: () =>
      open('game_state.db', (opened) => {
        opened.pragma('foreign_keys = ON');
        ensureUserStatusSchema(opened);
        const olderVersion = checkSaveSchemaVersion(opened);
        const db = olderVersion === null ? opened : migrateCanonicalSave(place, olderVersion);
        connections['game_state.db'] = db;
        upgradeGameState(db, getMasterEmployeesDb, new Date());
        noteSaveSchemaVersion(db);
      }),
    getFlightLogDb: () => open('flight_log.db', upgradeFlightLog),
    migrateLegacySlot1IfNeeded: () => migrateLegacySlot1IfNeeded({ userData, saveDir, cipher, getMasterDbPath }),
    openSlotGameStateDb: () => {
      refuseWhenSealed();
      const dbPath = getSaveDbPath('game_state.db');
      if (!existsSync(dbPath)) return null;
      // The save of a later version is opened without any change. The caller reads its version, and then leaves it alone.
      return detectSaveOfNewerVersion(dbPath) ? new Sqlite(dbPath) : openSaveFileReadWrite(dbPath);
    },
    finalizeAllSaves: () => encryptCanonicalSaveFiles(place, true),
  };
};
