import { statfsSync } from 'node:fs';

const fullBelowBytes = 1024 * 1024;

/** When a write has failed, call this before deleting anything, since that would free space. */
export const isDiskFull = (folder: string): boolean => {
  try {
    const { blocks, bavail, bsize } = statfsSync(folder);
    return blocks > 0 && bavail * bsize < fullBelowBytes;
  } catch {
    // Some network drives don't report their free space.
    return false;
  }
};
