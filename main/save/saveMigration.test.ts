import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { MigrationStep } from './migration/migrationStep.ts';
import { listBackups } from './migration/saveBackups.ts';
import { testMigrationStep } from './migration/testMigrationStep.ts';
import type { SaveDatabaseAccess } from './saveDatabaseAccess.ts';
import { openSaveFileReadWrite } from './saveFiles.ts';
import { migrateCanonicalSave, type SaveToMigrate } from './saveMigration.ts';
import { createTemporarySave, type TemporarySave } from './testSave.ts';

const { fromVersion: from, toVersion: to } = testMigrationStep;
let save: TemporarySave;
let run: SaveDatabaseAccess;

beforeEach(() => {
  save = createTemporarySave();
  run = save.start();
  run.getGameStateDb().exec(`INSERT INTO user_status (id, company_name, save_schema_version) VALUES (1, ' Loom Air ', ${from})`);
});
afterEach(() => save.remove());

const migrate = (step: Partial<MigrationStep> = {}, place: SaveToMigrate = run): Database =>
  migrateCanonicalSave(place, from, { steps: [{ ...testMigrationStep, ...step }], targetVersion: to });

const read = (db: Database): unknown => db.prepare('SELECT company_name, save_schema_version FROM user_status').raw().get();

const backups = () => listBackups(path.join(save.saveDir, 'backups'));

/** Returns the files that a migration should have deleted. */
const leftovers = (): string[] =>
  readdirSync(save.saveDir).filter((name) => !/^(backups|flight_log|game_state\.(db|wldb))/.test(name));

test('when an older save is migrated, the program keeps a backup of the original', () => {
  const db = migrate();
  expect(read(db)).toEqual(['Loom Air', to]);
  expect(run.getGameStateDb()).toBe(db);
  expect(leftovers()).toEqual([]);

  const [backup] = backups();
  const opened = path.join(save.userData, 'opened.db');
  writeFileSync(opened, save.cipher.decryptBuffer(readFileSync(backup?.path ?? '')));
  expect(read(openSaveFileReadWrite(opened))).toEqual([' Loom Air ', from]);
});

/** Ends the transaction and then throws, as SQLite does on a full disk. */
const endTransactionAndFail = (db: Database): never => {
  db.exec('ROLLBACK');
  throw new Error('broken');
};

test.each<[string, Partial<MigrationStep>, backups: number]>([
  [
    `migrationStepFailed, ${from}→${to}, step=${testMigrationStep.name}): 단계 ${testMigrationStep.name} 실패: broken`,
    { migrate: endTransactionAndFail },
    1,
  ],
  ['단계 validate()가 false를 반환', { validate: () => false }, 1],
  // This query is never finished, so the connection stays busy, and even the rollback fails.
  ['code=rollbackFailed', { migrate: (db) => db.prepare('SELECT 1').iterate().next() }, 1],
  [
    '임시 파일 검증 실패: 필수 테이블 누락: owned_aircraft',
    { migrate: (db) => db.exec('DROP TABLE owned_aircraft'), validate: () => true },
    1,
  ],
  [
    `${from}→${to} 마이그레이션 단계가 등록되어 있지 않아 ${from}→${to}를 순차 실행할 수 없음`,
    { fromVersion: to, toVersion: to + 1 },
    0,
  ],
])('a migration that fails leaves the save as it was (error: "%s")', (problem, step, backupsMade) => {
  expect(() => migrate(step)).toThrow(problem);
  expect(read(run.getGameStateDb())).toEqual([' Loom Air ', from]);
  // On Windows, a file that is still open is deleted only at the next start.
  if (process.platform !== 'win32' || problem !== 'code=rollbackFailed') expect(leftovers()).toEqual([]);
  expect(backups()).toHaveLength(backupsMade);
});

test("a save is not migrated if its backup can't be decrypted again", () => {
  const cipher = { ...run.cipher, decryptBuffer: (data: Uint8Array) => run.cipher.decryptBuffer(data).fill(0, 4096) };
  expect(() => migrate({}, { ...run, cipher })).toThrow(`backupFailed, ${from}→${to}): 복호화 결과 검증 실패`);
  expect(read(run.getGameStateDb())).toEqual([' Loom Air ', from]);
  expect(leftovers()).toEqual([]);
  expect(readdirSync(path.join(save.saveDir, 'backups'))).toEqual([]);
});
