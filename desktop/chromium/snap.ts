/**
 * A browser from a snap, as Ubuntu has it, reaches no hidden folder of its user, and sees another temporary folder than
 * everybody else. One folder it shares with us.
 */
import { createHash } from 'node:crypto';
import { readFileSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';

/** Gives `folder`, or where this browser can keep what would belong there. It may not be there yet: most browsers stay unused. */
export const findReachableFolder = (program: string, folder: string, home = homedir()): string => {
  if (!isFromSnap(program)) return folder;
  // Of several games, each has its own.
  const name = `wingloom-${createHash('sha256').update(folder).digest('hex').slice(0, 16)}`;
  return path.join(home, 'snap', 'chromium', 'common', name);
};

const longestScript = 4096;

/** Beside the snap itself there is a short script that calls it. */
const isFromSnap = (program: string): boolean => {
  if (program.startsWith('/snap/bin/')) return true;
  return statSync(program).size < longestScript && readFileSync(program, 'utf8').includes('/snap/bin/');
};
