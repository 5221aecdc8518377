/**
 * Writes the newest changes of a database from its `-wal` file into the database file, which can then be copied or moved alone.
 */
import { existsSync, statSync } from 'node:fs';
import type { Database } from 'better-sqlite3';
import { errorText } from '../errorText.ts';
import { checkSaveFile, type SaveFileCheckOptions, type SaveFileCheckResult } from './saveChecks.ts';
import { openSaveFileReadWrite, removeSqliteSidecars } from './saveFiles.ts';

/** The length of a `-wal` file's header, in bytes. A file that isn't longer holds no changes. */
const walHeaderBytes = 32;

const hasChangesInWal = (dbPath: string): boolean =>
  existsSync(dbPath) && existsSync(`${dbPath}-wal`) && statSync(`${dbPath}-wal`).size > walHeaderBytes;

/** Writes the changes of the `-wal` file into the database file, which no connection may have open. */
export const writeWalIntoDatabase = (dbPath: string): ReturnType<typeof checkpointTruncate> => {
  if (!hasChangesInWal(dbPath)) return { ok: true };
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

/**
 * Checks a database that no connection has open. The check leaves an empty `-wal` file behind, which is deleted: another database
 * may soon be renamed to `dbPath`, and the file wouldn't belong to it.
 */
export const checkIntegrityOfClosedSave = (
  dbPath: string,
  openDb: (dbPath: string) => Database,
  options?: SaveFileCheckOptions,
): SaveFileCheckResult => {
  const result = checkSaveFile(dbPath, openDb, options);
  if (!hasChangesInWal(dbPath)) removeSqliteSidecars(dbPath);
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
