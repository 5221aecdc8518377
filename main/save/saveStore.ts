/** The player's one save: where it lies, and the only way to its two databases. */
import { existsSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { aboutFile } from './fileAccess.ts';
import { findLaterSave } from './laterSave.ts';
import { type LegacyMove, migrateLegacySlot1IfNeeded } from './legacySave.ts';
import type { SaveCipher } from './saveCipher.ts';
import { isDamage } from './saveCondition.ts';
import { closeSaveConnection, createSaveConnections, type SaveConnections } from './saveConnections.ts';
import { flushEachCommit, openSaveFileReadWrite, type SaveName } from './saveFiles.ts';
import { ensureSaveDirReady, mendDatabase } from './saveFolder.ts';
import { migrateCanonicalSave } from './saveMigration.ts';
import { noteSaveSchemaVersion, passVersionGate } from './saveSchemaVersion.ts';
import { ensureUserStatusSchema } from './schema/userStatus.ts';
import { encryptCanonicalSaveFiles } from './sealing.ts';
import { upgradeFlightLog } from './upgradeFlightLog.ts';
import { upgradeGameState } from './upgradeGameState.ts';

interface SaveStoreOptions {
  readonly userData: string;
  readonly cipher: SaveCipher;
  /** Where a shipped database lies; the empty saves are among them. */
  readonly getMasterDbPath: (name: string) => string;
  /** The catalogue of employees. */
  readonly getMasterEmployeesDb: () => Database;
  /** Raises once the save has been sealed. */
  readonly refuseWhenSealed: () => void;
}

export interface SaveStore {
  readonly saveDir: string;
  readonly cipher: SaveCipher;
  /** For whoever must not open a database, or has to close both. */
  readonly connections: SaveConnections;
  getSaveDbPath(name: SaveName): string;
  /** Opened and upgraded by the first call, then shared. Ask again after every `await`: it may have been closed. */
  getGameStateDb(): Database;
  getFlightLogDb(): Database;
  /** A plain file in the save folder passes for the newest save: whoever writes one asks first. */
  refuseWhenSealed(): void;
  migrateLegacySlot1IfNeeded(): LegacyMove;
  ensureCanonicalSaveDir(): void;
  /** A connection of its own for a fix of the start-up, before the game state is opened. Null without a save. */
  openSlotGameStateDb(): Database | null;
  /** Seals both databases, opened or not. */
  finalizeAllSaves(): void;
}

export const createSaveStore = (options: SaveStoreOptions): SaveStore => {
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
    const problem = connections['game_state.db'] ? null : findLaterSave(getSaveDbPath('game_state.db'));
    if (!problem) return;
    console.error(problem.message);
    throw problem;
  };

  /** The shared connection, or a new one that `upgrade` has finished. */
  const open = (name: SaveName, upgrade: (db: Database) => void): Database => {
    refuseWhenSealed();
    const shared = connections[name];
    if (shared) return shared;
    ensureCanonicalSaveDir();
    refuseLaterSave();
    try {
      return openAndUpgrade(name, upgrade);
    } catch (error) {
      if (!isDamage(error)) throw error;
      // No check sees everything: what breaks off an upgrade once would do so at every start.
      aboutFile(getSaveDbPath(name), () => mendDatabase(place, name, true));
      return openAndUpgrade(name, upgrade);
    }
  };

  const openAndUpgrade = (name: SaveName, upgrade: (db: Database) => void): Database =>
    aboutFile(getSaveDbPath(name), () => {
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
        const olderVersion = passVersionGate(opened);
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
      // Whoever asks reads the version, and leaves it alone.
      return findLaterSave(dbPath) ? new Sqlite(dbPath) : openSaveFileReadWrite(dbPath);
    },
    finalizeAllSaves: () => encryptCanonicalSaveFiles(place, true),
  };
};
