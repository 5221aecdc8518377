import { readFileSync, rmSync } from 'node:fs';
import Sqlite from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { packagePathOf, SAVE_NAMES } from './saveFiles.ts';
import { CURRENT_SAVE_SCHEMA_VERSION, noteSaveSchemaVersion, SaveSchemaVersionError } from './saveSchemaVersion.ts';
import { createTemporarySave, type TemporarySave } from './testSave.ts';

const error = vi.spyOn(console, 'error').mockReturnValue(undefined);
let save: TemporarySave;

beforeEach(() => {
  save = createTemporarySave();
});
afterEach(() => save.remove());

/** Creates a save with this schema version, and seals it. */
const sealWithVersion = (version: unknown): void => {
  const run = save.start();
  run.getGameStateDb().prepare('INSERT INTO user_status (id, save_schema_version) VALUES (1, ?)').run(version);
  noteSaveSchemaVersion(run.getGameStateDb(), Number(version));
  run.finalizeAllSaves();
};

const newer = CURRENT_SAVE_SCHEMA_VERSION + 1;

test.each([
  [newer, new RegExp(`스키마 버전\\(${newer}\\)이 현재 앱이 지원하는 버전\\(${CURRENT_SAVE_SCHEMA_VERSION}\\)보다 높습니다`)],
  ['abc', /확인할 수 없어 로딩을 중단합니다\. \(save_schema_version 값을 정수로 해석할 수 없음: "abc"\)/],
])('a save with the unsupported schema version %s is not opened, and stays as it was', (version, problem) => {
  sealWithVersion(version);
  const run = save.start();
  for (const _attempt of [1, 2]) expect(run.getGameStateDb).toThrow(problem);
  expect(run.getGameStateDb).toThrow(SaveSchemaVersionError);
  expect(error).toHaveBeenCalledWith(expect.stringMatching(problem));
  expect(run.connections['game_state.db']).toBeNull();

  const found = run.openSlotGameStateDb()?.prepare('SELECT save_schema_version FROM user_status').pluck().get();
  expect(found).toBe(version);
});

test("a save is still opened when one wrong byte makes its schema version look newer than the program's", () => {
  sealWithVersion(CURRENT_SAVE_SCHEMA_VERSION);
  const run = save.start();
  run.getGameStateDb().exec('UPDATE user_status SET save_schema_version = 77');
  run.finalizeAllSaves();
  const version = save.start().getGameStateDb().prepare('SELECT save_schema_version FROM user_status').pluck();
  expect(version.get()).toBe(CURRENT_SAVE_SCHEMA_VERSION);
});

test('a save that a newer version of the program has written stays exactly as it is', () => {
  sealWithVersion(newer);
  const run = save.start();
  run.ensureCanonicalSaveDir();
  const paths = SAVE_NAMES.map(run.getSaveDbPath);
  const changes = [
    `CREATE TABLE slots (place TEXT UNIQUE); INSERT INTO slots VALUES ('first');
    ALTER TABLE owned_aircraft DROP COLUMN hobbs_hours; ALTER TABLE user_status RENAME COLUMN xp TO experience;
    CREATE TRIGGER fill AFTER INSERT ON hubs BEGIN DELETE FROM slots; END; PRAGMA journal_mode = DELETE`,
    'CREATE TABLE routes (name TEXT UNIQUE); DROP TABLE gacha_log; PRAGMA journal_mode = DELETE',
  ];
  for (const [index, dbPath] of paths.entries()) {
    const db = new Sqlite(dbPath);
    db.exec(changes[index] ?? '');
    db.close();
  }
  const contents = paths.map((dbPath) => readFileSync(dbPath));
  const next = save.start();
  next.ensureCanonicalSaveDir();
  next.openSlotGameStateDb()?.close();
  expect(next.getGameStateDb).toThrow(SaveSchemaVersionError);
  expect(next.getFlightLogDb).toThrow(SaveSchemaVersionError);
  expect(paths.map((dbPath) => readFileSync(dbPath))).toEqual(contents);

  const [game = '', log = ''] = paths;
  for (const lost of [log, packagePathOf(log)]) rmSync(lost);
  save.start().ensureCanonicalSaveDir();
  expect(readFileSync(game)).toEqual(contents[0]);
});

test('a save is still opened when one of its tables has unexpected columns', () => {
  const run = save.start();
  const db = run.getGameStateDb();
  expect(run.getGameStateDb()).toBe(db);
  db.exec("INSERT INTO user_status (id, company_name) VALUES (1, 'mine')");
  db.exec('DROP TABLE ai_flight_history; CREATE TABLE ai_flight_history (other)');
  run.finalizeAllSaves();

  const next = save.start().getGameStateDb();
  expect(next.prepare('SELECT company_name FROM user_status').pluck().get()).toBe('mine');
  expect(next.prepare('SELECT session_id FROM ai_flight_history').all()).toEqual([]);
});
