/** The newest changes of a database may stand only in the log beside it. Whoever copies or moves the file alone loses them. */
import { existsSync, statSync } from 'node:fs';
import type { Database } from 'better-sqlite3';
import { errorText } from '../errorText.ts';
import { checkSaveFile, type SaveFileCheckOptions, type SaveFileCheckResult } from './saveChecks.ts';
import { openSaveFileReadWrite, removeSqliteSidecars } from './saveFiles.ts';

/** A log that is no longer than its head holds nothing. */
const logHeadBytes = 32;

const holdsLoggedChanges = (dbPath: string): boolean =>
  existsSync(dbPath) && existsSync(`${dbPath}-wal`) && statSync(`${dbPath}-wal`).size > logHeadBytes;

/** Brings them into the file, which nobody may have open. */
export const takeUpLoggedChanges = (dbPath: string): ReturnType<typeof checkpointTruncate> => {
  if (!holdsLoggedChanges(dbPath)) return { ok: true };
  let db: Database | undefined;
  try {
    db = openSaveFileReadWrite(dbPath);
    return checkpointTruncate(db);
  } catch (error) {
    return { ok: false, reason: errorText(error) };
  } finally {
    db?.close();
  }
};

/** For a file that nobody has open: reading it leaves an empty log, which must not stay beside the next file of this name. */
export const checkClosedSave = (
  dbPath: string,
  openDb: (dbPath: string) => Database,
  options?: SaveFileCheckOptions,
): SaveFileCheckResult => {
  const result = checkSaveFile(dbPath, openDb, options);
  if (!holdsLoggedChanges(dbPath)) removeSqliteSidecars(dbPath);
  return result;
};

export const checkpointTruncate = (db: Database): { readonly ok: true } | { readonly ok: false; readonly reason: string } => {
  try {
    const busy: unknown = db.pragma('wal_checkpoint(TRUNCATE)', { simple: true });
    if (!busy) return { ok: true };
    return { ok: false, reason: `wal_checkpoint가 완료되지 않음(busy=${busy}) — 다른 연결이 DB를 사용 중` };
  } catch (error) {
    return { ok: false, reason: `wal_checkpoint 실행 실패: ${errorText(error)}` };
  }
};
