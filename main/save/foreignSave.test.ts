import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { expect, onTestFinished, test, vi } from 'vitest';
import { acceptForeignSave } from './saveFolder.ts';
import { createTemporarySave } from './testSave.ts';

vi.spyOn(console, 'warn').mockReturnValue(undefined);

const endless = 'WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i FROM n) SELECT i AS id FROM n';
/** Would keep the game busy for minutes. */
const heavy = 'length(hex(zeroblob(400000000)))';

const rewrite = (db: Database, sql: string): void => {
  db.unsafeMode(true).pragma('writable_schema = ON');
  db.exec(sql);
  db.pragma('writable_schema = RESET');
};

test.each<[string, (db: Database) => void]>([
  ['a column that is worked out', (db) => db.exec(`ALTER TABLE owned_aircraft ADD COLUMN big AS (${heavy})`)],
  [
    'a check',
    (db) => rewrite(db, `UPDATE sqlite_master SET sql = replace(sql, 'range_nm REAL', 'range_nm REAL CHECK (${heavy} > 0)')`),
  ],
  [
    'a default that is worked out',
    (db) => rewrite(db, `UPDATE sqlite_master SET sql = replace(sql, 'range_nm REAL', 'range_nm REAL DEFAULT (${heavy})')`),
  ],
  ['an index over nothing', (db) => db.exec(`CREATE INDEX one ON airport_missions (${heavy})`)],
  [
    'a view without an end, and a definition that cannot be read',
    (db) => {
      db.exec(`ALTER TABLE hubs RENAME TO other; CREATE VIEW hubs AS ${endless}`);
      rewrite(db, "UPDATE sqlite_master SET sql = 'CREATE TABLE visited_airports (' WHERE name = 'visited_airports'");
    },
  ],
])('of a save that brings %s, only tables and rows are left', (_, bring) => {
  const save = createTemporarySave();
  onTestFinished(() => save.remove());
  const run = save.start();
  run.getGameStateDb().exec("INSERT INTO user_status (id, company_name) VALUES (1, 'mine')");
  run.getGameStateDb().exec("INSERT INTO owned_aircraft (name, range_nm) VALUES ('first', 7)");
  save.close();
  const [own, other] = [run.getSaveDbPath('game_state.db'), path.join(save.userData, 'other.db')];
  const db = new Sqlite(own);
  bring(db);
  db.close();
  writeFileSync(other, readFileSync(own));

  const read = (from: Database) => {
    from.exec("INSERT INTO owned_aircraft (name) VALUES ('second')");
    return [
      from.prepare('SELECT company_name FROM user_status').pluck().get(),
      ...from.prepare('SELECT name, range_nm FROM owned_aircraft').raw().all(),
      from.prepare("SELECT COUNT(*) FROM sqlite_master WHERE type = 'view' OR sql LIKE '%zeroblob%'").pluck().get(),
    ];
  };
  const expected = ['mine', ['first', 7], ['second', null], 0];
  expect(read(save.start().getGameStateDb())).toEqual(expected);
  expect(acceptForeignSave(other, 'game_state.db')).toBe(true);
  const accepted = new Sqlite(other);
  onTestFinished(() => void accepted.close());
  expect(read(accepted)).toEqual(expected);
});
