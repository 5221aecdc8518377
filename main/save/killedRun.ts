/**
 * For `crash.test.ts`: opens a save, writes to it and seals it, over and over, until somebody kills this process.
 * It tells on its output what it found at each opening, and which writes are confirmed.
 */
import { writeSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { checkOpenDbIntegrity } from './saveChecks.ts';
import { createSaveCipher, saveCipherSettings } from './saveCipher.ts';
import { createSaveStore, type SaveStore } from './saveStore.ts';

const [userData = '', shipped = ''] = process.argv.slice(2);
const cipher = createSaveCipher(saveCipherSettings);
const catalogue = new Sqlite(':memory:');
catalogue.exec('CREATE TABLE employees (id, name, name_kr, role, grade, nationality, gender, image_file)');

const start = (): SaveStore =>
  createSaveStore({
    userData,
    cipher,
    getMasterDbPath: (name) => path.join(shipped, name),
    getMasterEmployeesDb: () => catalogue,
    refuseWhenSealed: () => undefined,
  });

/** Not through a stream: what is said must be out before the next step begins. */
const tell = (event: string, ...numbers: readonly unknown[]): void => {
  writeSync(1, `${[event, ...numbers].join(' ')}\n`);
};

const readLast = (db: Database, sql: string): number => {
  const check = checkOpenDbIntegrity(db);
  if (!check.ok) throw new Error(check.reason);
  return db.prepare<[], number>(sql).pluck().get() ?? 0;
};

tell('started');
for (;;) {
  const run = start();
  run.migrateLegacySlot1IfNeeded();
  const game = run.getGameStateDb();
  const log = run.getFlightLogDb();
  let last = readLast(game, 'SELECT CAST(value AS INTEGER) FROM game_progress');
  tell('found', last, readLast(log, 'SELECT MAX(amount) FROM transaction_log'));

  const writeGame = game.prepare("INSERT OR REPLACE INTO game_progress (key, value) VALUES ('last', ?)");
  const writeLog = log.prepare("INSERT INTO transaction_log (type, amount) VALUES ('TEST', ?)");
  for (const _write of [1, 2, 3]) {
    last += 1;
    writeGame.run(String(last));
    writeLog.run(last);
    tell('wrote', last);
  }
  run.finalizeAllSaves();
  tell('sealed');
}
