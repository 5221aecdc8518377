/**
 * Getting at the files of the save. A file that is locked away, or lies on a disk that fails or is full, may be sound, and
 * the newest: the start ends there and touches nothing, and the next one finds it again.
 */
import { chmodSync, closeSync, existsSync, openSync, readFileSync, statSync } from 'node:fs';
import Sqlite from 'better-sqlite3';
import { moveFile } from '../../desktop/system/onceFree.ts';
import { FileUnavailable } from '../fileUnavailable.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';
import { asidePath } from './saveFiles.ts';

/** Trouble of the disk that comes up in this work is told with the name of the file. */
export const aboutFile = <Answer>(file: string, work: () => Answer): Answer => {
  try {
    return work();
  } catch (error) {
    throw isTroubleOfDisk(error) ? new FileUnavailable(file, error) : error;
  }
};

/** For a file that has to be written later: what stands in its way goes now, or is told by name. */
export const makeUsable = (file: string): void =>
  aboutFile(file, () => {
    moveFolderAway(file, Date.now());
    makeWritable(file);
  });

/** A file that ends too early is damaged, whatever SQLite calls it. */
export const isTroubleOfDisk = (error: unknown): boolean =>
  error instanceof Sqlite.SqliteError
    ? error.code !== 'SQLITE_IOERR_SHORT_READ' &&
      /^SQLITE_(IOERR|FULL|CANTOPEN|READONLY|PERM|BUSY|LOCKED|PROTOCOL)/.test(error.code)
    : error instanceof Error && 'syscall' in error;

const isRefusal = (error: unknown): boolean => ['EACCES', 'EPERM'].includes(Object(error).code);

/** A folder in the place of a file is none of the save. */
export const moveFolderAway = (file: string, now: number): void => {
  if (existsSync(file) && !statSync(file).isFile()) moveFile(file, asidePath(file, 'damaged', now));
};

/** What was copied back from elsewhere may be read-only, or belong to another user of the computer. */
export const makeWritable = (file: string): void => {
  if (mayWrite(file)) return;
  unlock(file);
  if (!mayWrite(file)) writeFileAtomicSync(file, readFileSync(file));
};

/** The content of a file that its owner may have locked himself. */
export const readLockedFile = (file: string): Buffer => {
  try {
    return readFileSync(file);
  } catch (error) {
    if (!isRefusal(error)) throw error;
    unlock(file);
    return readFileSync(file);
  }
};

export const mayWrite = (file: string): boolean => {
  if (!existsSync(file)) return true;
  try {
    closeSync(openSync(file, 'r+'));
    return true;
  } catch (error) {
    if (isRefusal(error)) return false;
    throw error;
  }
};

const unlock = (file: string): void => {
  try {
    chmodSync(file, 0o600);
  } catch {
    // It belongs to somebody else, and may still be readable.
  }
};
