import { existsSync, mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { applyUserDataOverride, parseUserDataDirArg, samePath } from './userDataFolderOverride.ts';

let folder: string;

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'override-'));
  writeFileSync(path.join(folder, 'file'), '');
});

afterEach(() => rmSync(folder, { recursive: true }));

const apply = (value: string, createFolder?: (folder: string) => void) => {
  const useUserDataFolder = vi.fn();
  const log = vi.fn();
  const shell = { folders: { userData: path.join(folder, 'default') }, useUserDataFolder };
  const args = ['node', 'main.js', `--wl-user-data-dir=${value.replace('<folder>', folder)}`];
  const result = applyUserDataOverride(shell, args, { log, ...(createFolder && { createFolder }) });
  return { result, useUserDataFolder, lines: log.mock.calls.flat() };
};

test('if the switch --wl-user-data-dir is given several times, the last one counts', () => {
  expect(parseUserDataDirArg(['--wl-user-data-dir=/a', '--wl-user-data-dir=/b', 'x'])).toBe('/b');
  expect(parseUserDataDirArg(['--wl-user-data-dir=/a', '--wl-user-data-dir'])).toBe('');
  expect(parseUserDataDirArg(['--wl-user-data-directory=/a', '--wl-user-data'])).toBeNull();
});

test.each(['<folder>/new/inner', '  "<folder>/new/inner/"  ', '<folder>/new/../new/inner'])(
  'the switch --wl-user-data-dir sets the user-data folder, which is created if it is missing (value: %s)',
  (value) => {
    const { result, useUserDataFolder, lines } = apply(value);
    const target = path.join(folder, 'new', 'inner');
    expect(result).toMatchObject({ applied: true });
    expect(useUserDataFolder.mock.calls.flat().map((used) => path.relative(target, used))).toEqual(['']);
    expect(existsSync(target)).toBe(true);
    if (process.platform !== 'win32') expect(statSync(target).mode & 0o777).toBe(0o700);
    expect(lines).toEqual([`[userData] 테스트 전용 경로로 격리됨: ${useUserDataFolder.mock.calls[0]?.[0]}`]);
  },
);

test.each([
  [' "" ', 'empty', '값이 비어 있어 무시합니다'],
  ['relative/folder', 'notAbsolute', '값은 절대경로여야 합니다 (받은 값: relative/folder)'],
  ['"/half quoted', 'notAbsolute', '값은 절대경로여야 합니다 (받은 값: "/half quoted)'],
  ['<folder>/default/', 'sameAsDefault', '값이 기본 userData 경로와 같아 격리 효과가 없습니다'],
  ['<folder>/file', 'notADirectory', '경로가 디렉터리가 아닙니다'],
  ['<folder>/full', 'createFailed', '경로를 만들지 못했습니다: disk full'],
])(
  "if the value of the switch --wl-user-data-dir can't be used, the default user-data folder is used (value: %s, reason: %s)",
  (value, reason, text) => {
    const { result, useUserDataFolder, lines } = apply(value, () => {
      throw new Error('disk full');
    });
    expect(result).toMatchObject({ applied: false, reason });
    expect(lines).toEqual([`[userData] --wl-user-data-dir= ${text}`, expect.stringContaining('plays your usual save')]);
    expect(useUserDataFolder).not.toHaveBeenCalled();
  },
);

test('nothing is logged without the switch --wl-user-data-dir', () => {
  const log = vi.fn();
  const shell = { folders: { userData: folder }, useUserDataFolder: vi.fn() };
  expect(applyUserDataOverride(shell, ['node', 'main.js'], { log })).toEqual({ applied: false, reason: 'notRequested' });
  expect(log).not.toHaveBeenCalled();
});

test('two paths that differ only in letter case mean the same folder on Windows, but not on other systems', () => {
  expect(samePath('C:\\Users\\Mina\\Wingloom', 'c:/users/mina/wingloom\\', path.win32)).toBe(true);
  expect(samePath('/home/mina/Wingloom', '/home/mina/wingloom', path.posix)).toBe(false);
});
