/** The command-line switch that gives a test run a user-data folder of its own. */
import { mkdirSync, statSync } from 'node:fs';
import nodePath, { type PlatformPath } from 'node:path';
import type { Desktop } from '../../desktop/desktop.ts';
import { errorText } from '../errorText.ts';

const USER_DATA_DIR_FLAG = '--wl-user-data-dir=';

type Refusal = 'empty' | 'notAbsolute' | 'sameAsDefault' | 'notADirectory' | 'createFailed';

type UserDataOverride =
  | { readonly applied: true; readonly path: string }
  | { readonly applied: false; readonly reason: 'notRequested' }
  | { readonly applied: false; readonly reason: Refusal; readonly message: string };

interface OverrideOptions {
  readonly log?: (line: string) => void;
  readonly createFolder?: (folder: string) => void;
}

export const applyUserDataOverride = (
  shell: Pick<Desktop, 'useUserDataFolder'> & { readonly folders: Pick<Desktop['folders'], 'userData'> },
  args: readonly string[],
  { log = console.log, createFolder = createMissingFolder }: OverrideOptions = {},
): UserDataOverride => {
  const override = prepareFolder(validateUserDataOverride(parseUserDataDirArg(args), shell.folders.userData), createFolder);
  if (override.applied) {
    // biome-ignore lint/correctness/useHookAtTopLevel: `useUserDataFolder` is no React hook, in spite of its name
    shell.useUserDataFolder(override.path);
    log(`[userData] 테스트 전용 경로로 격리됨: ${override.path}`);
  } else if (override.reason !== 'notRequested') {
    log(`[userData] ${override.message}`);
    log(`[userData] The game plays your usual save, in ${shell.folders.userData}. Another folder needs its whole path.`);
  }
  return override;
};

/** Returns the value of the last `--wl-user-data-dir=` switch, or null when there is no such switch. */
export const parseUserDataDirArg = (args: readonly string[]): string | null => {
  const found = args.findLast((arg) => arg.startsWith(USER_DATA_DIR_FLAG) || `${arg}=` === USER_DATA_DIR_FLAG);
  return found === undefined ? null : found.slice(USER_DATA_DIR_FLAG.length);
};

export const samePath = (a: string, b: string, path: PlatformPath = nodePath): boolean => {
  const plain = (folder: string): string => {
    const absolute = path
      .resolve(folder)
      .replace(/[\\/]+$/, '')
      .replaceAll('\\', '/');
    return path.sep === '\\' ? absolute.toLowerCase() : absolute;
  };
  return plain(a) === plain(b);
};

const validateUserDataOverride = (rawValue: string | null, defaultFolder: string): UserDataOverride => {
  if (rawValue === null) return { applied: false, reason: 'notRequested' };
  const value = rawValue.trim().replace(/^"(.*)"$/s, '$1');
  if (value === '') return refuse('empty', '값이 비어 있어 무시합니다');
  if (!nodePath.isAbsolute(value)) return refuse('notAbsolute', `값은 절대경로여야 합니다 (받은 값: ${value})`);
  if (samePath(value, defaultFolder)) {
    return refuse('sameAsDefault', '값이 기본 userData 경로와 같아 격리 효과가 없습니다');
  }
  try {
    const existing = statSync(value, { throwIfNoEntry: false });
    if (existing && !existing.isDirectory()) return refuse('notADirectory', '경로가 디렉터리가 아닙니다');
  } catch (error) {
    return refuse('notADirectory', `경로를 확인할 수 없습니다: ${errorText(error)}`);
  }
  return { applied: true, path: nodePath.resolve(value) };
};

const prepareFolder = (override: UserDataOverride, createFolder: (folder: string) => void): UserDataOverride => {
  if (!override.applied) return override;
  try {
    createFolder(override.path);
    return override;
  } catch (error) {
    return refuse('createFailed', `경로를 만들지 못했습니다: ${errorText(error)}`);
  }
};

const refuse = (reason: Refusal, text: string): UserDataOverride => ({
  applied: false,
  reason,
  message: `${USER_DATA_DIR_FLAG} ${text}`,
});

const createMissingFolder = (folder: string): void => {
  // Other users of this computer must not read the save.
  mkdirSync(folder, { recursive: true, mode: 0o700 });
};
