/** Cleans up after the program was killed during a migration. If it isn't clear which save is the right one, all are kept. */
import { existsSync, readdirSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { moveFile } from '../../../desktop/system/retryWhileInUse.ts';
import { errorText } from '../../errorText.ts';
import { PRE_MIGRATION_PATTERN } from '../interruptedFileSwaps.ts';
import { removeDatabaseFile, removeSqliteSidecars } from '../saveFiles.ts';
import { checkIntegrityOfClosedSave } from '../walFile.ts';
import { BACKUP_TEMP_PATTERN } from './saveBackups.ts';

/** The name of the copy on which the migration steps run. */
const MIGRATING_PATTERN = /^game_state\.migrating(?:\.[\w-]+)?\.db$/;

const sidecarEnding = /-(?:wal|shm)$/;

const isSidecar = (name: string): boolean =>
  sidecarEnding.test(name) &&
  [MIGRATING_PATTERN, PRE_MIGRATION_PATTERN, BACKUP_TEMP_PATTERN].some((pattern) =>
    pattern.test(name.replace(sidecarEnding, '')),
  );

type RecoveryResult =
  | {
      readonly ok: true;
      readonly action: 'noAction' | 'discardedTemp' | 'clearedStalePreMigration' | 'restoredOriginal';
      /** Names of deleted files. */
      readonly removed: readonly string[];
      readonly notes: readonly string[];
      readonly restoredFrom?: string;
    }
  | { readonly ok: false; readonly code: 'recoveryRequired'; readonly reason: string; readonly candidates: readonly string[] };

interface RecoveryOptions {
  readonly slotDir: string;
  readonly openDb: (dbPath: string) => Database;
}

/** To be called while no connection to the save is open. */
export const recoverSlotSave = ({ slotDir, openDb }: RecoveryOptions): RecoveryResult => {
  const at = (name: string): string => path.join(slotDir, name);
  const removed: string[] = [];
  const notes: string[] = [];
  const discard = (names: readonly string[], note: string): void => {
    for (const name of names) {
      removeDatabaseFile(at(name));
      if (!existsSync(at(name))) removed.push(name);
    }
    if (names.length > 0) notes.push(note);
  };
  const done = (action: (RecoveryResult & { ok: true })['action']): RecoveryResult => ({ ok: true, action, removed, notes });
  const stop = (reason: string, candidates: readonly string[]): RecoveryResult => ({
    ok: false,
    code: 'recoveryRequired',
    reason,
    candidates,
  });

  const names = readdirSync(slotDir).sort();
  const working = names.filter((name) => MIGRATING_PATTERN.test(name));
  const setAside = names.filter((name) => PRE_MIGRATION_PATTERN.test(name));
  const temporaries = names.filter((name) => BACKUP_TEMP_PATTERN.test(name));
  for (const name of names.filter(isSidecar)) {
    const database = name.replace(sidecarEnding, '');
    if (!names.includes(database)) removeSqliteSidecars(at(database));
  }
  discard(temporaries, `백업 작업 중 남은 평문 임시 파일 ${temporaries.length}개 삭제`);
  discard(working, `미완성 임시 마이그레이션 파일 ${working.length}개 폐기`);

  const [previous, ...others] = setAside;
  if (!previous) return done(notes.length > 0 ? 'discardedTemp' : 'noAction');
  if (others.length > 0) {
    const reason = `pre-migration 파일이 ${setAside.length}개 발견되어 어느 것이 원본인지 판단할 수 없습니다. 자동 복구를 중단합니다.`;
    return stop(reason, setAside);
  }

  if (names.includes('game_state.db')) {
    const check = checkIntegrityOfClosedSave(at('game_state.db'), openDb);
    if (!check.ok) {
      const reason = `game_state.db와 ${previous}이 함께 있는데 game_state.db가 무결성 검사를 통과하지 못했습니다(${check.reason}). 어느 쪽을 살릴지 자동으로 정하지 않습니다.`;
      return stop(reason, ['game_state.db', previous]);
    }
    discard([previous], `교체 완료 후 남은 ${previous} 정리`);
    return done('clearedStalePreMigration');
  }

  const check = checkIntegrityOfClosedSave(at(previous), openDb);
  if (!check.ok) {
    const reason = `game_state.db가 없고 ${previous}도 무결성 검사를 통과하지 못했습니다(${check.reason}). 자동 복구를 중단합니다.`;
    return stop(reason, [previous]);
  }
  try {
    moveFile(at(previous), at('game_state.db'));
  } catch (error) {
    return stop(`${previous}을 원본으로 되돌리지 못했습니다: ${errorText(error)}`, [previous]);
  }
  notes.push(`${previous}을 game_state.db으로 복원`);
  return { ok: true, action: 'restoredOriginal', removed, notes, restoredFrom: previous };
};
