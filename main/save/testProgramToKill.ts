/**
 * For `programCrash.test.ts`: opens a save, writes to it, restores it from a copy, migrates and seals it, over and over, until
 * this process is killed. Prints what it finds at each opening, and what the two databases hold after each step.
 */
import fs, { writeSync } from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { createRequestContext } from '../accountAndSaveOfRequest.ts';
import { createSaveUploaderAndRestorer, snapshotEncryptedDbBytes } from '../serverLink/cloud/cloudSave.ts';
import { createAccountSaveOwnership } from './accountSaveOwnership.ts';
import { testMigrationStep } from './migration/testMigrationStep.ts';
import { checkOpenDbIntegrity } from './saveChecks.ts';
import { cipherSettings, createSaveCipher } from './saveCipher.ts';
import { createSaveDatabaseAccess, type SaveDatabaseAccess } from './saveDatabaseAccess.ts';
import { migrateCanonicalSave } from './saveMigration.ts';
import { ensureSaveSchemaVersionColumn, writeSaveSchemaVersion } from './saveSchemaVersion.ts';

const [userData = '', shipped = '', lastChange = '0'] = process.argv.slice(2);
const cipher = createSaveCipher(cipherSettings);
const catalogue = new Sqlite(':memory:');
catalogue.exec('CREATE TABLE employees (id, name, name_kr, role, grade, nationality, gender, image_file)');

const ownership = createAccountSaveOwnership(userData, () => ({ google_sub: 'g7', account_id: 7 }));
ownership.saveAccountOwner();

/** Kills this process just before it copies, moves or deletes a file for the n-th time. */
const dieBeforeChange = (n: number): void => {
  let left = n;
  for (const name of ['copyFileSync', 'renameSync', 'rmSync'] as const) {
    const change: (...args: never[]) => void = fs[name];
    const countedChange = (...args: never[]): void => {
      left -= 1;
      if (left === 0) process.kill(process.pid, 'SIGKILL');
      change(...args);
    };
    Object.assign(fs, { [name]: countedChange });
  }
  syncBuiltinESMExports();
};

const start = (): SaveDatabaseAccess =>
  createSaveDatabaseAccess({
    userData,
    cipher,
    getMasterDbPath: (name) => path.join(shipped, name),
    getMasterEmployeesDb: () => catalogue,
    refuseWhenSealed: () => undefined,
  });

/** Writes directly, without a stream, so that the line is printed before the next step begins. */
const tell = (event: string, ...numbers: readonly unknown[]): void => {
  writeSync(1, `${[event, ...numbers].join(' ')}\n`);
};

const readLast = (db: Database, sql: string): number => {
  const check = checkOpenDbIntegrity(db);
  if (!check.ok) throw new Error(check.reason);
  return db.prepare<[], number>(sql).pluck().get() ?? 0;
};

/** Writes `number` into both databases, one after the other. */
const write = (run: SaveDatabaseAccess, number: number): void => {
  const game = run.getGameStateDb();
  game.prepare("INSERT OR REPLACE INTO user_status (id, company_name, xp) VALUES (1, 'Loom ', ?)").run(number);
  run.getFlightLogDb().prepare("INSERT INTO transaction_log (type, amount) VALUES ('TEST', ?)").run(number);
  tell('wrote', number, number);
};

const restore = async (run: SaveDatabaseAccess, gameState: Buffer, flightLog: Buffer): Promise<void> => {
  const cloud = createSaveUploaderAndRestorer({
    save: run,
    getMasterDbPath: (name) => path.join(shipped, name),
    ownership,
    requestContext: createRequestContext(ownership.currentAccountScope),
    clock: Date,
    reconciledAccountContext: () => null,
    authorityStatus: () => ({ phase: 'OFFLINE' }),
    getCloudAuth: () => ({ google_sub: 'g7', save_token: 't7', baseUrl: '' }),
    uploadSaveToCloud: async () => ({ success: false }),
    downloadSaveFromCloud: async () => ({ success: true, revision: 1, gameState, flightLog }),
  });
  const answer = await cloud.restoreCloudSave();
  if (!answer.success) throw new Error('RESTORE_FAILED');
};

/** Undoes the version change of the test's migration step, because this program refuses to open a save of the later version. */
const takeStepBack = (db: Database): void => {
  ensureSaveSchemaVersionColumn(db);
  writeSaveSchemaVersion(db, testMigrationStep.fromVersion);
};

tell('started');
dieBeforeChange(Number(lastChange));
for (;;) {
  const run = start();
  run.migrateLegacySlot1IfNeeded();
  run.ensureCanonicalSaveDir();
  const db = run.openSlotGameStateDb();
  if (db) takeStepBack(db);
  db?.close();

  const last = readLast(run.getGameStateDb(), 'SELECT xp FROM user_status');
  tell('found', last, readLast(run.getFlightLogDb(), 'SELECT MAX(amount) FROM transaction_log'));
  write(run, last + 1);
  const gameState = snapshotEncryptedDbBytes(run, run.getGameStateDb(), 'game_state.db');
  const flightLog = snapshotEncryptedDbBytes(run, run.getFlightLogDb(), 'flight_log.db');
  if (!gameState || !flightLog) throw new Error('NO_SNAPSHOT');
  write(run, last + 2);
  // The restore keeps the current flight log, because that has all entries of the older one.
  tell('restoring', last + 1, last + 2);
  await restore(run, gameState, flightLog);
  tell('restored', last + 1, last + 2);
  write(run, last + 2);

  tell('migrating');
  takeStepBack(
    migrateCanonicalSave(run, testMigrationStep.fromVersion, {
      steps: [testMigrationStep],
      targetVersion: testMigrationStep.toVersion,
    }),
  );
  tell('migrated');
  run.finalizeAllSaves();
  tell('sealed');
}
