/** Finds the folders of the simulator's add-ons in its settings. */
import { readFile } from 'node:fs/promises';
import path from 'node:path';

const settingsFiles = ({ APPDATA, LOCALAPPDATA }: Readonly<Record<string, string | undefined>>): readonly string[] => [
  ...(APPDATA ? [path.join(APPDATA, 'Microsoft Flight Simulator 2024', 'UserCfg.opt')] : []),
  // If the simulator comes from the Microsoft Store, it keeps its settings here.
  ...(LOCALAPPDATA
    ? [path.join(LOCALAPPDATA, 'Packages', 'Microsoft.Limitless_8wekyb3d8bbwe', 'LocalCache', 'UserCfg.opt')]
    : []),
];

/** Returns the folders that hold the add-ons, or an empty list when no simulator is installed. Never rejects. */
export const discoverAircraftRoots = async (env: Readonly<Record<string, string | undefined>>): Promise<readonly string[]> => {
  // A settings file that can't be read counts as empty.
  const settings = await Promise.all(settingsFiles(env).map((file) => readFile(file, 'utf8').catch(() => '')));
  const roots = settings.flatMap((text) => {
    const folder = /^[^\S\n]*InstalledPackagesPath[^\S\n]+"([^"\n]+)"\s*$/m.exec(text)?.[1];
    return folder ? [path.join(folder, 'Community'), path.join(folder, 'Community2024')] : [];
  });
  return [...new Set(roots)];
};
