import { statfsSync } from 'node:fs';

const fullBelowBytes = 1024 * 1024;

/** To be asked before anything is cleaned up. */
export const isDiskFull = (folder: string): boolean => {
  try {
    const { blocks, bavail, bsize } = statfsSync(folder);
    return blocks > 0 && bavail * bsize < fullBelowBytes;
  } catch {
    // Some network drives don't tell.
    return false;
  }
};
