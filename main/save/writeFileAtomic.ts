/** Replaces a file in one step: a reader, or a start after a crash, finds the old content or the new, never a part. */
import { randomBytes } from 'node:crypto';
import { renameSync, rmSync, writeFileSync } from 'node:fs';

export const writeFileAtomicSync = (dstPath: string, data: string | Uint8Array): void => {
  const temporaryPath = `${dstPath}.${process.pid}-${randomBytes(8).toString('hex')}.tmp`;
  try {
    writeFileSync(temporaryPath, data, { flag: 'wx', flush: true });
    renameSync(temporaryPath, dstPath);
  } catch (error) {
    try {
      rmSync(temporaryPath, { force: true });
    } catch {
      // The caller must hear of the first failure, not of this one.
    }
    throw error;
  }
};
