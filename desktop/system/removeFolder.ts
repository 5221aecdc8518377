import { lstatSync, readdirSync, rmSync } from 'node:fs';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

/** How long to try again while another program, such as a virus scanner, has one of the folder's files open. */
const patienceMs = 5000;

/**
 * Deletes a folder into which a program might still be writing. Throws an error with the names of the files that stay open.
 * `maxRetries` of `rmSync` is no help: it begins again for each folder above such a file, and takes hours.
 */
export const removeFolder = async (folder: string): Promise<void> => {
  for (const end = performance.now() + patienceMs; performance.now() < end; await wait(50)) {
    try {
      rmSync(folder, { recursive: true, force: true });
      return;
    } catch {
      // If a program still has a file open, the loop tries again.
    }
  }
  const held = removeWhatIsFree(folder);
  if (held.length > 0) throw new Error(`Other programs still hold ${held.join(', ')}`);
};

/** Deletes all that it can, and returns the files that couldn't be deleted. */
const removeWhatIsFree = (place: string): string[] => {
  const isFolder = lstatSync(place, { throwIfNoEntry: false })?.isDirectory();
  const held = isFolder ? readdirSync(place).flatMap((name) => removeWhatIsFree(path.join(place, name))) : [];
  if (held.length > 0) return held;
  try {
    rmSync(place, { recursive: true, force: true });
    return [];
  } catch {
    return [place];
  }
};
