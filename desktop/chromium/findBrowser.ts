/** Finds the browser that shows the window. Every Windows desktop has Edge. */
import { accessSync, constants, statSync } from 'node:fs';
import path from 'node:path';

type Environment = Readonly<Record<string, string | undefined>>;

export const findBrowser = (): string => chooseBrowser(process.platform, process.env, isProgram);

export const chooseBrowser = (platform: NodeJS.Platform, environment: Environment, exists: (file: string) => boolean): string => {
  const { CHROME_PATH: chosen } = environment;
  if (chosen) {
    if (exists(chosen)) return chosen;
    throw new Error(`The environment variable CHROME_PATH names a browser that can't be started: ${chosen}`);
  }
  const found = usualPlaces(platform, environment).find(exists);
  if (found) return found;
  throw new Error('No browser was found to show the game in: please install Microsoft Edge, Google Chrome or Chromium.');
};

const usualPlaces = (platform: NodeJS.Platform, environment: Environment): string[] => {
  if (platform === 'win32') {
    const folders = ['ProgramFiles(x86)', 'ProgramFiles', 'LOCALAPPDATA'].flatMap((name) => environment[name] ?? []);
    return ['Microsoft\\Edge\\Application\\msedge.exe', 'Google\\Chrome\\Application\\chrome.exe'].flatMap((program) =>
      folders.map((folder) => path.win32.join(folder, program)),
    );
  }
  if (platform === 'darwin') {
    return ['Google Chrome', 'Chromium', 'Microsoft Edge'].map((name) => `/Applications/${name}.app/Contents/MacOS/${name}`);
  }
  const onPath = (environment.PATH ?? '').split(':').filter((folder) => folder.startsWith('/') && !folder.startsWith('/snap/'));
  const names = [
    'google-chrome-stable',
    'google-chrome',
    'chromium',
    'chromium-browser',
    'microsoft-edge-stable',
    'microsoft-edge',
  ];
  // A browser from a snap can't reach the hidden folder that its profile lies in: better any other.
  return [[...onPath, '/usr/bin', '/usr/local/bin', '/opt/google/chrome'], ['/snap/bin']].flatMap((folders) =>
    names.flatMap((name) => folders.map((folder) => `${folder}/${name}`)),
  );
};

const isProgram = (file: string): boolean => {
  try {
    accessSync(file, constants.X_OK);
    return statSync(file).isFile();
  } catch {
    // Not there, or not for this user.
    return false;
  }
};
