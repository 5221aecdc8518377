import { lstatSync, readdirSync, rmSync } from 'node:fs';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

/** By then programs that have just ended, and virus scanners, hold nothing any more. */
const patienceMs = 5000;

/**
 * Deletes a folder to which a program may still be writing. Fails with the names of all that somebody holds for longer. With
 * retries of its own, `rm` of Node.js begins them anew on each level above such a file, and takes hours.
 */
export const removeFolder = async (folder: string): Promise<void> => {
  for (const end = performance.now() + patienceMs; performance.now() < end; await wait(50)) {
    try {
      rmSync(folder, { recursive: true, force: true });
      return;
    } catch {
      // Somebody still holds it.
    }
  }
  const held = removeWhatIsFree(folder);
  if (held.length > 0) throw new Error(`Other programs still hold ${held.join(', ')}`);
};

/** Gives what is left. */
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
