/** Finds the browser that shows the window. Every Windows desktop has Edge. */
import { accessSync, constants, realpathSync, statSync } from 'node:fs';
import path from 'node:path';

type Environment = Readonly<Record<string, string | undefined>>;

export type Browsers = readonly [string, ...string[]];

/** All that this computer has, the best first. Most have several names. */
export const findBrowsers = (): Browsers => {
  const [best, ...others] = listBrowsers(process.platform, process.env, isProgram);
  const isOther = (program: string) => realpathSync(program) !== realpathSync(best);
  return [best, ...others.filter(isOther)];
};

export const findBrowser = (): string => findBrowsers()[0];

/** Fails when there is none. */
export const listBrowsers = (
  platform: NodeJS.Platform,
  environment: Environment,
  exists: (file: string) => boolean,
): Browsers => {
  const { CHROME_PATH: chosen } = environment;
  if (chosen) {
    if (exists(chosen)) return [chosen];
    throw Object.assign(new Error('CHROME_PATH_WRONG'), { path: chosen });
  }
  const [best, ...others] = usualPlaces(platform, environment).filter(exists);
  if (best) return [best, ...others];
  throw new Error('BROWSER_MISSING');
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
  // One from a snap starts slowly, and sees little of the computer: better any other.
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
