import Sqlite from 'better-sqlite3';
import { expect, test } from 'vitest';
import { restoreLostRows } from './restoreRowsLostByDamage.ts';
import { tableDefinitionsOfEmptySave } from './schema/emptySaves.ts';
import { addServerFlightIdColumn, addUniqueFlightKeyColumn } from './schema/flightLogAndLedgerColumns.ts';
import { upgradeFlightLog } from './upgradeFlightLog.ts';

const openLog = () => {
  const db = new Sqlite(':memory:');
  db.exec(tableDefinitionsOfEmptySave['flight_log.db']);
  upgradeFlightLog(db);
  return db;
};

test('flights that damage has deleted or partly overwritten are restored from a copy', () => {
  const copy = openLog();
  addUniqueFlightKeyColumn(copy);
  addServerFlightIdColumn(copy);
  copy.exec(`INSERT INTO flight_log (id, dep, source_key, recovery_session_id)
    VALUES (1, 'RKSI', 'first', 's1'), (2, 'RJTT', 'second', NULL), (3, 'RKPC', 'third', NULL)`);
  const log = openLog();
  log.exec("INSERT INTO flight_log (id, dep) VALUES (2, 'R' || char(0) || 'TT'), (3, 'since')");
  restoreLostRows(log, 'flight_log.db', copy.serialize(), ['flight_log']);
  expect(log.prepare('SELECT id, dep, source_key, recovery_session_id FROM flight_log').raw().all()).toEqual([
    [1, 'RKSI', 'first', 's1'],
    [2, 'RJTT', 'second', null],
    [3, 'since', null, null],
  ]);
});

test("a wrong byte in the key of a damaged flight doesn't prevent other flights from being restored", () => {
  const copy = openLog();
  addUniqueFlightKeyColumn(copy);
  copy.exec("INSERT INTO flight_log (id, dep, source_key) VALUES (1, 'RKSI', 'first'), (2, 'RJTT', 'second')");
  const log = openLog();
  addUniqueFlightKeyColumn(log);
  log.exec("INSERT INTO flight_log (id, dep, source_key) VALUES (2, 'R' || char(0) || 'TT', 'second')");
  log.unsafeMode(true).pragma('writable_schema = ON');
  const index = log.prepare("SELECT * FROM sqlite_master WHERE name = 'uq_flight_source_key'").get();
  log.exec("DELETE FROM sqlite_master WHERE name = 'uq_flight_source_key'; PRAGMA writable_schema = RESET");
  log.exec("UPDATE flight_log SET source_key = 'sekond'; PRAGMA writable_schema = ON");
  log.prepare('INSERT INTO sqlite_master VALUES (@type, @name, @tbl_name, @rootpage, @sql)').run(index);
  log.pragma('writable_schema = RESET');
  restoreLostRows(log, 'flight_log.db', copy.serialize(), ['flight_log']);
  expect(log.prepare('SELECT dep, source_key FROM flight_log').raw().all()).toEqual([
    ['RKSI', 'first'],
    ['RJTT', 'second'],
  ]);
});

test('a partly overwritten flight is restored even if several earlier attempts have failed', () => {
  const copy = openLog();
  copy.exec("INSERT INTO flight_log (id, dep) VALUES (1, 'RKSI')");
  const log = openLog();
  log.exec("INSERT INTO flight_log (id, dep, mission_type) VALUES (1, 'R' || char(0) || 'SI', hex(zeroblob(1e5)))");
  const attempt = () => restoreLostRows(log, 'flight_log.db', copy.serialize(), ['flight_log']);
  log.exec("CREATE TEMP TRIGGER full BEFORE INSERT ON flight_log BEGIN SELECT RAISE(ABORT, 'full'); END");
  for (let count = 0; count < 9; count += 1) attempt();
  log.exec('DROP TRIGGER full');
  attempt();
  expect(log.prepare('SELECT dep FROM flight_log').pluck().get()).toBe('RKSI');
});
