import { chmodSync } from 'node:fs';

/**
 * Lets the player read and write a file, because one that was copied back from a backup can be read-only. Does nothing if there is
 * no such file, or if it belongs to another user of the computer.
 */
export const makeFileAccessible = (file: string): void => {
  try {
    chmodSync(file, 0o600);
  } catch {
    // Whoever uses the file next finds out whether that matters.
  }
};
