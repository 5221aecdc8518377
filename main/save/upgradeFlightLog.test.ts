/*
 * Tests what an upgrade does to the rows of a flight log in memory. Each test starts from the
 * table definitions of an empty save, puts rows in, runs `upgradeFlightLog` and then checks the
 * tables through plain SQL.
 */
import Sqlite from 'better-sqlite3';
import { expect, test } from 'vitest';
import { tableDefinitionsOfEmptySave } from './schema/emptySaves.ts';
import { upgradeFlightLog } from './upgradeFlightLog.ts';

test("after 30 days, the log forgets the route and aircraft of a hired crew's flight, but keeps its fees and distance", () => {
  const db = new Sqlite(':memory:');
  db.exec(tableDefinitionsOfEmptySave['flight_log.db']);
  // The log is still empty here, so this run has no flight to prune. The run after the inserts
  // does that.
  upgradeFlightLog(db);
  const add = db.prepare(`
    INSERT INTO flight_log (dep, arr, aircraft_id, landing_fee, distance_nm, dep_lon, landed_fpm, is_ai_mission, created_at)
    VALUES ('RKSI', 'RJTT', 'AL002', 50, 650, 126, -120, ?, datetime('now', ?))`);
  for (const [byCrew, age] of [
    [1, '-31 days'],
    [1, '-29 days'],
    [0, '-31 days'],
  ])
    add.run(byCrew, age);
  upgradeFlightLog(db);
  const route = { dep: 'RKSI', arr: 'RJTT', aircraft_id: 'AL002', landed_fpm: -120, landing_fee: 50, distance_nm: 650 };
  expect(db.prepare('SELECT dep, arr, aircraft_id, landed_fpm, landing_fee, distance_nm FROM flight_log').all()).toEqual([
    { ...route, dep: '', arr: '', aircraft_id: '', landed_fpm: null },
    route,
    route,
  ]);
});

test('no transaction can be booked twice, even in an older log that contains transactions without a key', () => {
  const db = new Sqlite(':memory:');
  db.exec(tableDefinitionsOfEmptySave['flight_log.db']);
  // Neither row names a `source_key`. The unique key must therefore let several rows without one
  // stand side by side.
  db.exec('INSERT INTO transaction_log (amount) VALUES (1), (1)');
  upgradeFlightLog(db);
  const book = db.prepare("INSERT INTO transaction_log (source_key) VALUES ('txn:1')");
  book.run();
  expect(() => book.run()).toThrow('UNIQUE');
});
