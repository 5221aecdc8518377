/** Changes files that other programs might still have open. */
import { renameSync } from 'node:fs';
import { makeFileAccessible } from './makeFileAccessible.ts';

/** The pauses between the tries: about a second altogether, during which the whole program stands still. */
const pausesMs = [10, 20, 50, 100, 200, 500];
const refusals = ['EPERM', 'EACCES', 'EBUSY'];

/**
 * Retries a move or deletion that Windows refuses because another program has the file open. Virus scanners and backups open each
 * new file for a moment.
 */
export const retryWhileInUse = <Answer>(change: () => Answer, platform = process.platform): Answer => {
  for (const pause of platform === 'win32' ? pausesMs : []) {
    try {
      return change();
    } catch (error) {
      if (!refusals.includes(Object(error).code)) throw error;
    }
    Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, pause);
  }
  return change();
};

/** Moves a file or folder. If there is a file at `to` already, it is replaced. */
export const moveFile = (from: string, to: string): void => {
  // Only Windows refuses to replace a read-only file.
  if (process.platform === 'win32') makeFileAccessible(to);
  retryWhileInUse(() => renameSync(from, to));
};
