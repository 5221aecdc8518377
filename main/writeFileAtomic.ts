/** Replaces a file in one step: a reader, or a start after a crash, finds the old content or the new, never a part. */
import { randomBytes } from 'node:crypto';
import { closeSync, fsyncSync, openSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { moveFile } from '../desktop/system/onceFree.ts';

export const writeFileAtomicSync = (dstPath: string, data: string | Uint8Array): void =>
  replaceFileSync(dstPath, (file) => writeFileSync(file, data));

/** For content that is written piece by piece. */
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
      // The caller must hear of the first failure, not of this one.
    }
    throw error;
  }
};

/** Until then a power cut may bring the old file back. */
const flushFolder = (folder: string): void => {
  try {
    const entries = openSync(folder, 'r');
    try {
      fsyncSync(entries);
    } finally {
      closeSync(entries);
    }
  } catch {
    // Windows flushes files only, and the new one is in its place already.
  }
};
