import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { defaultUserDataFolder, findFoldersOfThisProgram, isPackaged, readProgramVersion } from './programFoldersAndVersion.ts';

test.each([
  ['win32', { APPDATA: 'D:\\Roaming' }, 'D:\\Roaming\\Wingloom'],
  ['win32', {}, 'C:\\Users\\mina\\AppData\\Roaming\\Wingloom'],
  ['darwin', { XDG_CONFIG_HOME: '/config' }, '/Users/mina/Library/Application Support/Wingloom'],
  ['linux', { XDG_CONFIG_HOME: '/config' }, '/config/Wingloom'],
  ['linux', { XDG_CONFIG_HOME: 'relative' }, '/home/mina/.config/Wingloom'],
  ['linux', {}, '/home/mina/.config/Wingloom'],
] as const)("on the system %s with the environment variables %o, the player's data is in %s", (platform, environment, folder) => {
  const home = { win32: 'C:\\Users\\mina', darwin: '/Users/mina', linux: '/home/mina' }[platform];
  expect(defaultUserDataFolder(platform, environment, home)).toBe(folder);
});

test('a folder with source files counts as the project folder, and a folder without them as an installed program', () => {
  const installed = mkdtempSync(path.join(tmpdir(), 'folders-'));
  onTestFinished(() => rmSync(installed, { recursive: true }));
  writeFileSync(path.join(installed, 'package.json'), '{ "version": "3.2.1" }');
  expect(isPackaged(installed)).toBe(true);
  expect(readProgramVersion(installed)).toBe('3.2.1');

  vi.stubEnv('XDG_CONFIG_HOME', installed);
  vi.stubEnv('APPDATA', installed);
  onTestFinished(() => void vi.unstubAllEnvs());
  const { application } = findFoldersOfThisProgram();
  expect(application).toBe(path.resolve(import.meta.dirname, '../..'));
  expect(isPackaged(application)).toBe(false);
});
