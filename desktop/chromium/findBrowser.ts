/** Finds the browser that shows the window. On Windows, there is always at least Edge. */
import { accessSync, constants, realpathSync, statSync } from 'node:fs';
import path from 'node:path';

type Environment = Readonly<Record<string, string | undefined>>;

export type InstalledBrowserPaths = readonly [string, ...string[]];

/** Returns all browsers of this computer, the best first. The best one is listed only once, even if several paths lead to it. */
export const findBrowsers = (): InstalledBrowserPaths => {
  const [best, ...others] = listBrowsers(process.platform, process.env, isProgram);
  const isOther = (program: string) => realpathSync(program) !== realpathSync(best);
  return [best, ...others.filter(isOther)];
};

export const findBrowser = (): string => findBrowsers()[0];

/** Throws "BROWSER_MISSING" when there is no browser, and "CHROME_PATH_WRONG" when `CHROME_PATH` names no program. */
export const listBrowsers = (
  platform: NodeJS.Platform,
  environment: Environment,
  exists: (file: string) => boolean,
): InstalledBrowserPaths => {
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
  // Browsers from a snap come last: they start slowly, and can reach only few folders.
  return [[...onPath, '/usr/bin', '/usr/local/bin', '/opt/google/chrome'], ['/snap/bin']].flatMap((folders) =>
    names.flatMap((name) => folders.map((folder) => `${folder}/${name}`)),
  );
};

const isProgram = (file: string): boolean => {
  try {
    accessSync(file, constants.X_OK);
    return statSync(file).isFile();
  } catch {
    // If the file is missing, or this user isn't allowed to run it, `accessSync` throws.
    return false;
  }
};
