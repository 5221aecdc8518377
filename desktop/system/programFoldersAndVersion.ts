/** Finds the program's folder, and the one for the player's data. */
import { existsSync, readFileSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';
import type { ProgramFolders } from '../desktop.ts';

const programName = 'Wingloom';

export const findFoldersOfThisProgram = (): ProgramFolders => {
  const application = findApplicationFolder(import.meta.dirname);
  const userData = defaultUserDataFolder(process.platform, process.env, homedir());
  return { application, resources: path.join(application, 'resources'), userData };
};

/** True for an installed program, which comes without the source files. */
export const isPackaged = (applicationFolder: string): boolean =>
  !existsSync(path.join(applicationFolder, 'desktop', 'desktop.ts'));

export const readProgramVersion = (applicationFolder: string): string => {
  const manifest: unknown = JSON.parse(readFileSync(path.join(applicationFolder, 'package.json'), 'utf8'));
  if (typeof manifest === 'object' && manifest && 'version' in manifest && typeof manifest.version === 'string') {
    return manifest.version;
  }
  throw new Error('VERSION_MISSING');
};

export const defaultUserDataFolder = (
  platform: NodeJS.Platform,
  environment: Readonly<Record<string, string | undefined>>,
  home: string,
): string => {
  if (platform === 'win32') {
    return path.win32.join(environment.APPDATA || path.win32.join(home, 'AppData', 'Roaming'), programName);
  }
  if (platform === 'darwin') return path.posix.join(home, 'Library', 'Application Support', programName);
  // A relative path in `XDG_CONFIG_HOME` is invalid, and must be ignored.
  const configured = environment.XDG_CONFIG_HOME ?? '';
  return path.posix.join(configured.startsWith('/') ? configured : path.posix.join(home, '.config'), programName);
};

/** Looks upwards for `package.json`, since this code runs both from its source file and from a bundle. */
const findApplicationFolder = (start: string): string => {
  if (existsSync(path.join(start, 'package.json'))) return start;
  const parent = path.dirname(start);
  if (parent === start) throw new Error('APPLICATION_FOLDER_NOT_FOUND');
  return findApplicationFolder(parent);
};
