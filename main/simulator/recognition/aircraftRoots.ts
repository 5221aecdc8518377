/** Where the simulator keeps its add-ons, as its own settings say. */
import { readFile } from 'node:fs/promises';
import path from 'node:path';

const settingsFiles = ({ APPDATA, LOCALAPPDATA }: Readonly<Record<string, string | undefined>>): readonly string[] => [
  ...(APPDATA ? [path.join(APPDATA, 'Microsoft Flight Simulator 2024', 'UserCfg.opt')] : []),
  // The edition of the system's store.
  ...(LOCALAPPDATA
    ? [path.join(LOCALAPPDATA, 'Packages', 'Microsoft.Limitless_8wekyb3d8bbwe', 'LocalCache', 'UserCfg.opt')]
    : []),
];

/** None without a simulator. Never fails. */
export const discoverAircraftRoots = async (env: Readonly<Record<string, string | undefined>>): Promise<readonly string[]> => {
  // A file that can't be read names no folder.
  const settings = await Promise.all(settingsFiles(env).map((file) => readFile(file, 'utf8').catch(() => '')));
  const roots = settings.flatMap((text) => {
    const folder = /^[^\S\n]*InstalledPackagesPath[^\S\n]+"([^"\n]+)"\s*$/m.exec(text)?.[1];
    return folder ? [path.join(folder, 'Community'), path.join(folder, 'Community2024')] : [];
  });
  return [...new Set(roots)];
};
