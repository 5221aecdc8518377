/**
 * Makes the files of the save readable and writable. If a file can't be reached at the moment, throws `FileUnavailableError`.
 * This ends the program's start and leaves the file untouched: the file might be intact, and the next start tries again.
 */
import { closeSync, existsSync, openSync, readFileSync, statSync } from 'node:fs';
import Sqlite from 'better-sqlite3';
import { makeFileAccessible } from '../../desktop/system/makeFileAccessible.ts';
import { moveFile, retryWhileInUse } from '../../desktop/system/retryWhileInUse.ts';
import { FileUnavailableError } from '../fileUnavailableError.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';
import { unusedPathBeside } from './saveFiles.ts';

/** Runs `work`. If the disk fails meanwhile, throws a `FileUnavailableError` that names the file. */
export const runOrThrowFileUnavailable = <Answer>(file: string, work: () => Answer): Answer => {
  try {
    return work();
  } catch (error) {
    throw isDiskFailure(error) ? new FileUnavailableError(file, error) : error;
  }
};

/** Makes sure that the file can be written later: moves away a folder of the same name, and makes the file writable. */
export const ensureFileIsWritable = (file: string): void =>
  runOrThrowFileUnavailable(file, () => {
    moveFolderAway(file, Date.now());
    retryWhileInUse(() => removeWriteProtection(file));
  });

/**
 * Whether the error comes from the disk, and not from the file's content. A file that ends too early counts as damaged, although
 * SQLite reports a disk error for it.
 */
export const isDiskFailure = (error: unknown): boolean =>
  error instanceof Sqlite.SqliteError
    ? error.code !== 'SQLITE_IOERR_SHORT_READ' &&
      /^SQLITE_(IOERR|FULL|CANTOPEN|READONLY|PERM|BUSY|LOCKED|PROTOCOL)/.test(error.code)
    : error instanceof Error && 'syscall' in error;

const isRefusal = (error: unknown): boolean => ['EACCES', 'EPERM'].includes(Object(error).code);

/** Moves away a folder that has the name of the file: it can't belong to the save. */
export const moveFolderAway = (file: string, now: number): void => {
  if (existsSync(file) && !statSync(file).isFile()) moveFile(file, unusedPathBeside(file, 'damaged', now));
};

/**
 * Makes the file writable. A file that was copied back from elsewhere may be read-only, or belong to another user of the
 * computer.
 */
export const removeWriteProtection = (file: string): void => {
  if (mayWrite(file)) return;
  makeFileAccessible(file);
  if (!mayWrite(file)) writeFileAtomicSync(file, readFileSync(file));
};

/** Reads a file. If its permissions forbid that, they are changed. */
export const readFileDespitePermissions = (file: string): Buffer => {
  try {
    return readFileSync(file);
  } catch (error) {
    if (!isRefusal(error)) throw error;
    makeFileAccessible(file);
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
