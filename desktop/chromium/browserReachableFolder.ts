/**
 * Finds a folder that a browser from a snap can use. Ubuntu installs browsers as snaps, which can't reach hidden folders, and
 * have a temporary folder of their own.
 */
import { createHash } from 'node:crypto';
import { readFileSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';

/** Returns `folder`, or another one when this browser can't reach it. The returned folder might not exist yet. */
export const findBrowserReachableFolder = (program: string, folder: string, home = homedir()): string => {
  if (!isFromSnap(program)) return folder;
  // The hash gives each copy of the game a folder of its own.
  const name = `wingloom-${createHash('sha256').update(folder).digest('hex').slice(0, 16)}`;
  return path.join(home, 'snap', 'chromium', 'common', name);
};

const longestScript = 4096;

/** True also for a short script elsewhere that calls the browser in `/snap/bin/`. */
const isFromSnap = (program: string): boolean => {
  if (program.startsWith('/snap/bin/')) return true;
  return statSync(program).size < longestScript && readFileSync(program, 'utf8').includes('/snap/bin/');
};
