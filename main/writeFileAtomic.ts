/** Replaces a file in one step: a reader, or a start after a crash, finds the old content or the new, never a part. */
import { randomBytes } from 'node:crypto';
import { closeSync, fsyncSync, openSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { moveFile } from '../desktop/system/retryWhileInUse.ts';

export const writeFileAtomicSync = (dstPath: string, data: string | Uint8Array): void =>
  replaceFileSync(dstPath, (file) => writeFileSync(file, data));

/** Replaces a file whose new content is written piece by piece. */
export const replaceFileSync = (dstPath: string, write: (file: number) => void): void => {
  const temporaryPath = `${dstPath}.${process.pid}-${randomBytes(8).toString('hex')}.tmp`;
  try {
    const file = openSync(temporaryPath, 'wx');
    try {
      write(file);
      fsyncSync(file);
    } finally {
      closeSync(file);
    }
    moveFile(temporaryPath, dstPath);
    flushFolder(path.dirname(dstPath));
  } catch (error) {
    try {
      rmSync(temporaryPath, { force: true });
    } catch {
      // If the temporary file can't be deleted either, that error is ignored: the caller gets the error from writing the file.
    }
    throw error;
  }
};

/** Writes the folder's list of files to the disk. Until that is done, a power cut might bring the old file back. */
const flushFolder = (folder: string): void => {
  try {
    const entries = openSync(folder, 'r');
    try {
      fsyncSync(entries);
    } finally {
      closeSync(entries);
    }
  } catch {
    // On Windows, no folder can be flushed. The new file is in its place already, so the error is ignored.
  }
};
