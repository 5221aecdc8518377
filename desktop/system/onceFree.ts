/** Changes to files that other programs have open. */
import { renameSync } from 'node:fs';

/** About a second altogether, during which the whole program stands still. */
const pausesMs = [10, 20, 50, 100, 200, 500];
const refusals = ['EPERM', 'EACCES', 'EBUSY'];

/**
 * Tries a move or a deletion again while the file is held. Windows forbids both as long as anybody has the file open,
 * and virus scanners and backups open each new file for a moment.
 */
export const onceFree = <Answer>(change: () => Answer, platform = process.platform): Answer => {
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

export const moveFile = (from: string, to: string): void => onceFree(() => renameSync(from, to));
