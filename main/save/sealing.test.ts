import { copyFileSync, existsSync, readdirSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SaveDatabaseAccess } from './saveDatabaseAccess.ts';
import { openSaveFileReadWrite } from './saveFiles.ts';
import { finalizeSaveFile, type SealingOptions } from './sealing.ts';
import { createTemporarySave, type TemporarySave } from './testSave.ts';

const warn = vi.spyOn(console, 'warn').mockReturnValue(undefined);
const error = vi.spyOn(console, 'error').mockReturnValue(undefined);
let save: TemporarySave;
let run: SaveDatabaseAccess;

beforeEach(() => {
  for (const output of [warn, error]) output.mockClear();
  save = createTemporarySave();
  run = save.start();
  run.getGameStateDb().exec("INSERT INTO user_status (id, company_name) VALUES (1, 'mine')");
});
afterEach(() => save.remove());

const readCompany = (opened: SaveDatabaseAccess): unknown =>
  opened.getGameStateDb().prepare('SELECT company_name FROM user_status').pluck().get();

test('after sealing, only the packages are left in the save folder, and the next start reads them', () => {
  run.finalizeAllSaves();
  expect(readdirSync(save.saveDir)).toEqual(['flight_log.wldb', 'game_state.wldb']);
  expect(readCompany(save.start())).toBe('mine');
  expect([...warn.mock.calls, ...error.mock.calls]).toEqual([]);
});

test("once the save is sealed, the running program can't open it again", () => {
  run.finalizeAllSaves();
  for (const open of [run.getGameStateDb, run.getFlightLogDb, run.openSlotGameStateDb, run.ensureCanonicalSaveDir]) {
    expect(open).toThrow('SAVE_SEALED');
  }
  expect(readdirSync(save.saveDir)).toEqual(['flight_log.wldb', 'game_state.wldb']);
});

test('a database that another program still reads stays unsealed, and the next start finds every change in it', () => {
  const other = new Sqlite(run.getSaveDbPath('game_state.db'));
  other.exec('BEGIN; SELECT * FROM user_status');
  run.getGameStateDb().exec("UPDATE user_status SET company_name = 'changed last'; PRAGMA busy_timeout = 1");
  run.finalizeAllSaves();
  other.close();
  expect(existsSync(run.getSaveDbPath('game_state.db'))).toBe(true);
  expect(existsSync(run.getSaveDbPath('flight_log.db'))).toBe(false);
  expect(error).toHaveBeenCalledWith('[crypto] 1개 파일의 종료 처리가 실패해 평문 상태로 남았습니다');
  expect(readCompany(save.start())).toBe('changed last');
});

const fail = (): never => {
  throw new Error('broken');
};
/** Opens a connection on which the function `name` fails. */
const failing = (name: 'pragma' | 'close'): Database =>
  new Proxy(openSaveFileReadWrite(path.join(save.saveDir, 'game_state.db')), {
    get: (db, key) => {
      if (key === name) return fail;
      const value: unknown = Reflect.get(db, key);
      return typeof value === 'function' ? value.bind(db) : value;
    },
  });

test.each<[stage: string, () => Partial<SealingOptions>]>([
  ['open', () => ({ openDb: fail })],
  ['vacuum', () => ({ connection: failing('pragma') })],
  ['checkpoint', () => ({ connection: failing('pragma'), vacuum: false })],
  ['close', () => ({ connection: failing('close') })],
  ['encrypt', () => ({ encrypt: fail })],
])('when sealing fails at the step "%s", the unsealed database stays, and the next start opens it', (stage, options) => {
  const dbPath = path.join(save.saveDir, 'game_state.db');
  const pkgPath = path.join(save.saveDir, 'game_state.wldb');
  writeFileSync(pkgPath, 'older');
  const result = finalizeSaveFile({
    dbPath,
    pkgPath,
    connection: null,
    openDb: openSaveFileReadWrite,
    encrypt: save.cipher.encryptFile,
    vacuum: true,
    logger: console,
    ...options(),
  });
  expect(result).toMatchObject({ ok: false, stage });
  expect(existsSync(dbPath)).toBe(true);
  expect(readCompany(save.start())).toBe('mine');
});

test('deleted rows take up no space in the sealed package', () => {
  const db = run.getGameStateDb();
  db.prepare("INSERT INTO game_progress VALUES ('large', ?)").run('x'.repeat(1_000_000));
  db.exec('DELETE FROM game_progress');
  run.finalizeAllSaves();
  expect(statSync(path.join(save.saveDir, 'game_state.wldb')).size).toBeLessThan(500_000);
});

test('`-wal` and `-shm` files without their database are deleted, and the package stays usable', () => {
  run.finalizeAllSaves();
  const dbPath = path.join(save.saveDir, 'game_state.db');
  for (const ending of ['-wal', '-shm']) writeFileSync(dbPath + ending, 'left behind');
  save.start().finalizeAllSaves();
  expect(readdirSync(save.saveDir)).toEqual(['flight_log.wldb', 'game_state.wldb']);
  expect(warn).toHaveBeenCalledExactlyOnceWith(`[shutdown] ${dbPath}: 평문 DB 없이 남아있던 WAL/SHM 사이드카를 정리했습니다`);
  expect(readCompany(save.start())).toBe('mine');
});

test("an old save that an interrupted restore left behind doesn't replace a newer one, even if all files have the same date", () => {
  run.getGameStateDb().pragma('wal_checkpoint(TRUNCATE)');
  copyFileSync(run.getSaveDbPath('game_state.db'), path.join(save.saveDir, '.game_state.db.restore-77-1.bak'));
  run.getGameStateDb().exec("UPDATE user_status SET company_name = 'newest'");
  run.finalizeAllSaves();
  // When a folder is copied, all its files may get the same time.
  for (const name of readdirSync(save.saveDir)) utimesSync(path.join(save.saveDir, name), 1, 1);
  expect(readCompany(save.start())).toBe('newest');
});
