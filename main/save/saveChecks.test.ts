import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterAll, beforeEach, expect, test } from 'vitest';
import { checkSaveFile, isSaveHealthy } from './saveChecks.ts';
import { openSaveFileReadOnly } from './saveFiles.ts';
import { resolveSaveSchemaVersion } from './saveSchemaVersion.ts';

const folder = mkdtempSync(path.join(tmpdir(), 'checks-'));
const file = path.join(folder, 'game_state.db');
afterAll(() => rmSync(folder, { recursive: true }));

const sound = `
  CREATE TABLE user_status (id INTEGER PRIMARY KEY, active_mission_json, active_mission_phase, save_schema_version);
  CREATE TABLE hired_employees (id); CREATE TABLE owned_aircraft (id);
  INSERT INTO user_status VALUES (1, NULL, 'IDLE', 3);`;

beforeEach(() => rmSync(file, { force: true }));

const write = (sql: string): void => {
  const db = new Sqlite(file);
  db.exec(sql);
  db.close();
};

test.each([
  ['', 3, null],
  ['DROP TABLE owned_aircraft; DROP TABLE hired_employees', 3, '필수 테이블 누락: hired_employees, owned_aircraft'],
  ['INSERT INTO user_status (id) VALUES (2)', 3, 'user_status 행이 정확히 1개가 아님(빈 껍데기이거나 중복 행)'],
  ['ALTER TABLE user_status DROP COLUMN active_mission_phase', 3, 'user_status 필수 컬럼 누락: active_mission_phase'],
  ['', 4, 'save_schema_version이 기대값과 다름: 기대 4, 실제 3'],
])(
  'the check reports the first fault in a save, or none if the save is intact (after the SQL "%s", expected version %i)',
  (change, expectedVersion, reason) => {
    write(sound + change);
    const expected = reason ? { ok: false, reason } : { ok: true };
    expect(checkSaveFile(file, openSaveFileReadOnly, { expectedVersion })).toEqual(expected);
    expect(checkSaveFile(file, openSaveFileReadOnly, { structureOnly: true, expectedVersion })).toEqual({ ok: true });
  },
);

test('the check of a save reports a file that is missing, empty or not a database', () => {
  const check = () => checkSaveFile(file, openSaveFileReadOnly, { structureOnly: true });
  expect(check()).toEqual({ ok: false, reason: `파일이 없음: ${file}` });
  writeFileSync(file, '');
  expect(check()).toEqual({ ok: false, reason: '파일 크기가 0' });
  writeFileSync(file, 'no database, but more than sixteen bytes');
  expect(check()).toEqual({ ok: false, reason: 'integrity_check 실행 실패: file is not a database' });
});

test.each([
  [1, true],
  [0, false],
  [2, false],
])('a save counts as healthy only if it has exactly one player (players: %i, healthy: %s)', (players, healthy) => {
  const db = new Sqlite(':memory:');
  db.exec('CREATE TABLE user_status (id INTEGER PRIMARY KEY)');
  for (let player = 0; player < players; player += 1) db.exec('INSERT INTO user_status DEFAULT VALUES');
  expect(isSaveHealthy(db)).toBe(healthy);
});

test.each([
  [1, 'compatible', 1, null],
  [' 1 ', 'compatible', 1, null],
  [null, 'compatible', 1, 'save_schema_version이 NULL이라 1로 보정'],
  [-3, 'compatible', 1, 'save_schema_version=-3이 기준(1) 미만이라 보정'],
  [2, 'newerThanApp', 2, null],
  [1.5, 'invalid', null, 'save_schema_version 값을 정수로 해석할 수 없음: 1.5'],
  ['', 'invalid', null, 'save_schema_version 값을 정수로 해석할 수 없음: ""'],
])('a save with the stored schema version %j counts as %s', (stored, status, version, reason) => {
  const db = new Sqlite(':memory:');
  db.exec('CREATE TABLE user_status (id INTEGER PRIMARY KEY, save_schema_version)');
  db.prepare('INSERT INTO user_status VALUES (1, ?)').run(stored);
  const check = resolveSaveSchemaVersion(db, 1);
  expect(check).toMatchObject({ status, version, rowExists: true, ...(reason && { reason }) });
  const corrected = status === 'compatible' && reason !== null;
  expect(check.normalized).toBe(corrected);
  expect(db.prepare('SELECT save_schema_version FROM user_status').pluck().get()).toBe(corrected ? 1 : stored);
  expect(resolveSaveSchemaVersion(db, 2).status).toBe(
    version === 1 ? 'needsMigration' : version === 2 ? 'compatible' : 'invalid',
  );
});

test('a save without a player counts as compatible with this version of the program', () => {
  const db = new Sqlite(':memory:');
  db.exec('CREATE TABLE user_status (id INTEGER PRIMARY KEY)');
  expect(resolveSaveSchemaVersion(db)).toMatchObject({ status: 'compatible', version: null, rowExists: false });
});
