/**
 * Checks whether a database is undamaged and has what a save must have. No check throws: each returns the first fault that it
 * finds.
 */
import { existsSync, statSync } from 'node:fs';
import type { Database } from 'better-sqlite3';
import { errorText } from '../errorText.ts';
import { readColumnNames } from './schema/columns.ts';

export type SaveFileCheckResult = { readonly ok: true } | { readonly ok: false; readonly reason: string };

const REQUIRED_SAVE_TABLES = ['user_status', 'hired_employees', 'owned_aircraft'] as const;
const REQUIRED_USER_STATUS_COLUMNS = ['active_mission_json', 'active_mission_phase'] as const;

const sound: SaveFileCheckResult = { ok: true };
const fault = (reason: string): SaveFileCheckResult => ({ ok: false, reason });

/** Returns the result of `check`. If `check` throws, returns its error as a fault. */
const orFault = (failure: string, check: () => SaveFileCheckResult): SaveFileCheckResult => {
  try {
    return check();
  } catch (error) {
    return fault(`${failure}: ${errorText(error)}`);
  }
};

export const checkOpenDbIntegrity = (db: Database): SaveFileCheckResult =>
  orFault('integrity_check 실행 실패', () => {
    const first: unknown = db.pragma('integrity_check', { simple: true });
    return first === 'ok' ? sound : fault(`integrity_check 결과가 ok가 아님: ${first ?? 'unknown'}`);
  });

const tablesPresent = (db: Database): SaveFileCheckResult =>
  orFault('테이블 목록 조회 실패', () => {
    const present = db.prepare("SELECT name FROM sqlite_master WHERE type='table'").pluck().all();
    const missing = REQUIRED_SAVE_TABLES.filter((table) => !present.includes(table));
    return missing.length === 0 ? sound : fault(`필수 테이블 누락: ${missing.join(', ')}`);
  });

const userStatusShapeOk = (db: Database): SaveFileCheckResult => {
  const rows = orFault('user_status 행 수 조회 실패', () =>
    db.prepare('SELECT COUNT(*) as c FROM user_status').pluck().get() === 1
      ? sound
      : fault('user_status 행이 정확히 1개가 아님(빈 껍데기이거나 중복 행)'),
  );
  if (!rows.ok) return rows;
  return orFault('user_status 컬럼 조회 실패', () => {
    const present = readColumnNames(db, 'user_status');
    const missing = REQUIRED_USER_STATUS_COLUMNS.filter((column) => !present.includes(column));
    return missing.length === 0 ? sound : fault(`user_status 필수 컬럼 누락: ${missing.join(', ')}`);
  });
};

const versionMatches = (db: Database, expected: number): SaveFileCheckResult =>
  orFault('save_schema_version 조회 실패', () => {
    const found: unknown = db.prepare('SELECT save_schema_version FROM user_status WHERE id = 1').pluck().get();
    return found === expected ? sound : fault(`save_schema_version이 기대값과 다름: 기대 ${expected}, 실제 ${found}`);
  });

export interface SaveFileCheckOptions {
  /** Whether to check only that the file isn't damaged, and not its tables, the player's row and the version. */
  readonly structureOnly?: boolean;
  readonly expectedVersion?: number;
}

export const checkSaveFile = (
  dbPath: string,
  openDb: (dbPath: string) => Database,
  { structureOnly = false, expectedVersion }: SaveFileCheckOptions = {},
): SaveFileCheckResult => {
  if (!existsSync(dbPath)) return fault(`파일이 없음: ${dbPath}`);
  const size = orFault('파일 정보 조회 실패', () => (statSync(dbPath).size > 0 ? sound : fault('파일 크기가 0')));
  if (!size.ok) return size;

  let db: Database | undefined;
  try {
    db = openDb(dbPath);
  } catch (error) {
    return fault(`SQLite 연결 실패: ${errorText(error)}`);
  }
  try {
    const checks = [checkOpenDbIntegrity];
    if (!structureOnly) {
      checks.push(tablesPresent, userStatusShapeOk);
      if (expectedVersion !== undefined) checks.push((open) => versionMatches(open, expectedVersion));
    }
    for (const check of checks) {
      const result = check(db);
      if (!result.ok) return result;
    }
    return sound;
  } finally {
    db.close();
  }
};

/** Whether this save is intact, and can therefore be uploaded to the game server. */
export const isSaveHealthy = (db: Database): boolean => {
  try {
    return db.prepare('SELECT COUNT(*) FROM user_status').pluck().get() === 1 && checkOpenDbIntegrity(db).ok;
  } catch {
    // A database that can't be read isn't healthy.
    return false;
  }
};
