import { copyFileSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { repairKnownGameStateDbIfNeeded } from './repairKnownSaveDamage.ts';
import { checkOpenDbIntegrity } from './saveChecks.ts';
import { createTemporarySave, type TemporarySave } from './testSave.ts';

const warn = vi.spyOn(console, 'warn').mockReturnValue(undefined);
const error = vi.spyOn(console, 'error').mockReturnValue(undefined);
let save: TemporarySave;
let dbPath: string;

beforeEach(() => {
  for (const output of [warn, error]) output.mockClear();
  save = createTemporarySave();
  dbPath = path.join(save.userData, 'game_state.db');
  copyFileSync(save.getMasterDbPath('game_state.db'), dbPath);
  change(`CREATE TABLE airport_missions (icao TEXT PRIMARY KEY, mission_json TEXT NOT NULL, generated_at TEXT NOT NULL);
    INSERT INTO airport_missions VALUES ('RKSS', '[]', 'now');
    INSERT INTO hubs VALUES ('RJTT', 2, 1, 'first'), ('RKSS', 1, 0, 'second')`);
});
afterEach(() => save.remove());

const withDb = <Answer>(ask: (db: Database) => Answer): Answer => {
  const db = new Sqlite(dbPath);
  try {
    return ask(db);
  } finally {
    db.close();
  }
};
const change = (sql: string): void => void withDb((db) => db.exec(sql));
const readHubs = (): unknown[] => withDb((db) => db.prepare('SELECT * FROM hubs').raw().all());

const pageOf = (name: string): number =>
  withDb((db) => db.prepare<[string], number>('SELECT rootpage FROM sqlite_master WHERE name = ?').pluck().get(name) ?? 0);

const writePage = (name: string, page: Buffer): void => {
  const start = (pageOf(name) - 1) * page.length;
  const content = readFileSync(dbPath);
  page.copy(content, start);
  writeFileSync(dbPath, content);
};

/** Empties an index, as if its table had no rows. SQLite then accepts the same hub twice. */
const emptyIndex = (name: string): void => {
  const page = Buffer.alloc(4096);
  page.writeUInt8(10, 0);
  page.writeUInt16BE(page.length, 5);
  writePage(name, page);
};
const fillWithNonsense = (name: string): void => writePage(name, Buffer.alloc(4096, 0xee));
const hubIndex = 'sqlite_autoindex_hubs_1';
const hubs = [
  ['RJTT', 2, 1, 'first'],
  ['RKSS', 1, 0, 'second'],
];

test.each<[damage: string, () => void]>([
  ['an index of the hubs without its rows', () => emptyIndex(hubIndex)],
  ['an unreadable index of the hubs', () => fillWithNonsense(hubIndex)],
  ['unreadable mission offers', () => fillWithNonsense('airport_missions')],
  [
    'a hub that is in the table twice',
    () => {
      emptyIndex(hubIndex);
      change("INSERT INTO hubs VALUES ('RKSS', 1, 0, 'later')");
    },
  ],
])('a damaged save is repaired without losing any hubs (a save with %s)', (_damage, spoil) => {
  spoil();
  expect(repairKnownGameStateDbIfNeeded(dbPath)).toBe(true);
  expect(readHubs().sort()).toEqual(hubs);
  expect(withDb(checkOpenDbIntegrity)).toEqual({ ok: true });
  expect(withDb((db) => db.prepare('SELECT * FROM airport_missions').all())).toEqual([]);
  expect(repairKnownGameStateDbIfNeeded(dbPath)).toBe(false);
  expect(warn).toHaveBeenCalledExactlyOnceWith(`[save] ${dbPath}: recovered known mission-cache/index corruption`);
  expect(readdirSync(save.userData)).toEqual(['game_state.db']);
});

test.each<[problem: string, () => void]>([
  [
    'conflicting duplicate hub rows for RKSS',
    () => {
      emptyIndex(hubIndex);
      change("INSERT INTO hubs (icao, office_level) VALUES ('RKSS', 3)");
    },
  ],
  [
    'cannot read hubs without its index',
    () => {
      emptyIndex(hubIndex);
      change('INSERT INTO hubs (icao) VALUES (NULL)');
    },
  ],
  ['known recovery failed: other tables are damaged, too', () => fillWithNonsense('owned_aircraft')],
])("a save that can't be repaired stays as it was (reported problem: %s)", (problem, spoil) => {
  spoil();
  const before = readFileSync(dbPath);
  expect(repairKnownGameStateDbIfNeeded(dbPath)).toBe(false);
  expect(readFileSync(dbPath).equals(before)).toBe(true);
  expect(error).toHaveBeenCalledWith(`[save] ${dbPath}: integrity recovery did not produce a valid DB: ${problem}`);
  expect(readdirSync(save.userData)).toEqual(['game_state.db']);
});

test('when a crash leaves a save with damaged mission offers, the newest changes to the company are kept', () => {
  const killed = save.start();
  killed.getGameStateDb().exec("INSERT INTO user_status (id, company_name) VALUES (1, 'sealed')");
  killed.finalizeAllSaves();
  const db = save.start().getGameStateDb();
  db.exec("INSERT INTO airport_missions VALUES ('RKSS', '[]', 'now')");
  db.pragma('wal_checkpoint(TRUNCATE)');
  db.exec("UPDATE user_status SET company_name = 'newest'");

  // Copies the files as a crash would leave them on the disk.
  dbPath = path.join(save.userData, 'crashed.db');
  for (const ending of ['', '-wal']) copyFileSync(`${db.name}${ending}`, `${dbPath}${ending}`);
  db.close();
  const log = readFileSync(`${dbPath}-wal`);
  writeFileSync(`${dbPath}-wal`, '');
  fillWithNonsense('airport_missions');
  copyFileSync(dbPath, db.name);
  writeFileSync(`${db.name}-wal`, log);

  const next = save.start().getGameStateDb();
  expect(next.prepare('SELECT company_name FROM user_status').pluck().get()).toBe('newest');
  expect(checkOpenDbIntegrity(next)).toEqual({ ok: true });
});
