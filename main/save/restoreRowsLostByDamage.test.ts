import { copyFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, onTestFinished, test } from 'vitest';
import { readTablesWithLostRows, rememberTablesWithLostRows, restoreLostRows } from './restoreRowsLostByDamage.ts';
import { createTemporarySave } from './testSave.ts';

test('when the file that lists tables with lost rows is damaged, every table of the flight log counts as incomplete', () => {
  const { userData, remove } = createTemporarySave();
  onTestFinished(remove);
  const log = path.join(userData, 'flight_log.db');
  expect(readTablesWithLostRows(log)).toEqual([]);
  rememberTablesWithLostRows(log, ['gacha_log']);
  expect(readTablesWithLostRows(log)).toEqual(['gacha_log']);
  for (const damaged of ['', '["gacha_log"', '["gachb_log"]']) {
    writeFileSync(path.join(userData, 'flight_log.lost.json'), damaged);
    expect(readTablesWithLostRows(log), damaged).toEqual(expect.arrayContaining(['flight_log', 'transaction_log', 'gacha_log']));
  }
});

test('restored rows are written into the database file itself, not only into its write-ahead log', () => {
  const save = createTemporarySave();
  onTestFinished(save.remove);
  const run = save.start();
  const log = run.getFlightLogDb();
  const copy = new Sqlite(log.serialize().fill(1, 18, 20));
  copy.exec("INSERT INTO transaction_log (type, amount) VALUES ('LOAN_TAKEN', 7)");
  restoreLostRows(log, 'flight_log.db', copy.serialize(), ['transaction_log']);
  copy.close();
  const file = path.join(save.userData, 'alone.db');
  copyFileSync(run.getSaveDbPath('flight_log.db'), file);
  const alone = new Sqlite(file);
  onTestFinished(() => void alone.close());
  expect(alone.prepare('SELECT amount FROM transaction_log').pluck().all()).toEqual([7]);
});
