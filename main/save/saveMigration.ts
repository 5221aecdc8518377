/** Migrates a save that an older version of the game has written. */
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import type { MigrationStep } from './migration/migrationStep.ts';
import { SAVE_MIGRATION_STEPS } from './migration/registeredSteps.ts';
import { runSaveMigration } from './migration/runSaveMigration.ts';
import type { SaveCipher } from './saveCipher.ts';
import { closeSaveConnections, type SaveDatabaseConnections } from './saveDatabaseConnections.ts';
import { flushEachCommit, openSaveFileReadOnly, openSaveFileReadWrite } from './saveFiles.ts';
import { CURRENT_SAVE_SCHEMA_VERSION } from './saveSchemaVersion.ts';
import { ensureGameProgressSchema } from './schema/gameStateTables.ts';
import { ensureUserStatusSchema } from './schema/playerAndCompanyColumns.ts';

export interface SaveToMigrate {
  readonly saveDir: string;
  readonly cipher: SaveCipher;
  readonly connections: SaveDatabaseConnections;
}

interface MigrationTarget {
  readonly steps: readonly MigrationStep[];
  readonly targetVersion: number;
}

const today: MigrationTarget = { steps: SAVE_MIGRATION_STEPS, targetVersion: CURRENT_SAVE_SCHEMA_VERSION };

/**
 * Closes both save databases, migrates the game state, and returns a new connection to it. If this fails, the save stays as it
 * was.
 */
export const migrateCanonicalSave = (place: SaveToMigrate, fromVersion: number, target = today): Database => {
  const { saveDir, cipher, connections } = place;
  const opened = connections['game_state.db'];
  logFailure('checkpoint', () => opened?.pragma('wal_checkpoint(TRUNCATE)'));
  logFailure('close', () => opened?.close());
  closeSaveConnections(connections);

  const result = runSaveMigration({
    slot: 1,
    slotDir: saveDir,
    cipher,
    fromVersion,
    openDb: openSaveFileReadWrite,
    openReadOnlyDb: openSaveFileReadOnly,
    ...target,
  });
  if (!result.ok) {
    const { code, reason, targetVersion, failedStep } = result;
    const where = `code=${code}, ${fromVersion}→${targetVersion}${failedStep === undefined ? '' : `, step=${failedStep}`}`;
    throw new Error(`[save] 세이브 마이그레이션 실패 (${where}): ${reason}. 원본 세이브는 변경되지 않았습니다.`);
  }
  const db = openSaveFileReadWrite(path.join(saveDir, 'game_state.db'));
  connections['game_state.db'] = db;
  flushEachCommit(db);
  db.pragma('foreign_keys = ON');
  ensureUserStatusSchema(db);
  ensureGameProgressSchema(db);
  return db;
};

const logFailure = (what: string, work: () => unknown): void => {
  try {
    work();
  } catch (error) {
    console.error(`[migration] ${what} 실패`, error);
  }
};
