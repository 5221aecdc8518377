/**
 * Finds folders that a browser can use. Ubuntu installs browsers as snaps, which can't reach hidden folders, and have a temporary
 * folder of their own.
 */
import { createHash } from 'node:crypto';
import { readFileSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';

/**
 * Returns the folder for the browser's profiles, which might not exist yet. It isn't in the save's folder, because players take
 * over saves from others, and the browser runs programs that it finds in its profile.
 */
export const findProfilesFolder = (program: string, userData: string, environment = process.env, home = homedir()): string => {
  const { LOCALAPPDATA = '', XDG_STATE_HOME = '' } = environment;
  const usual = [LOCALAPPDATA, XDG_STATE_HOME].find((folder) => path.isAbsolute(folder)) ?? path.join(home, '.local', 'state');
  // The hash gives each save a folder of its own.
  const name = `wingloom-${createHash('sha256').update(userData).digest('hex').slice(0, 16)}`;
  return path.join(findBrowserReachableFolder(program, usual, home), name);
};

/** Returns `folder`, or another one when this browser can't reach it. The returned folder might not exist yet. */
export const findBrowserReachableFolder = (program: string, folder: string, home = homedir()): string =>
  isFromSnap(program) ? path.join(home, 'snap', 'chromium', 'common') : folder;

const longestScript = 4096;

/** True also for a short script elsewhere that calls the browser in `/snap/bin/`. */
const isFromSnap = (program: string): boolean => {
  if (program.startsWith('/snap/bin/')) return true;
  return statSync(program).size < longestScript && readFileSync(program, 'utf8').includes('/snap/bin/');
};
