/** Puts a migrated copy in the place of the save. The save waits under another name until the copy has proved whole. */
import type { Database } from 'better-sqlite3';
import { moveFile } from '../../../desktop/system/onceFree.ts';
import { errorText } from '../../errorText.ts';
import { checkClosedSave } from '../changeLog.ts';
import { removeDatabaseFile, requireNoSidecars } from '../saveFiles.ts';

type ReplaceResult =
  | { readonly ok: true }
  | {
      readonly ok: false;
      readonly code: 'atomicReplaceFailed' | 'integrityCheckFailed' | 'rollbackFailed';
      readonly reason: string;
    };

/** Nobody may have any of the files open. A program killed in between finds the save again at its next start. */
export const atomicReplace = (
  livePath: string,
  workingPath: string,
  setAsidePath: string,
  openReadOnlyDb: (dbPath: string) => Database,
  targetVersion: number,
): ReplaceResult => {
  try {
    requireNoSidecars(livePath);
    moveFile(livePath, setAsidePath);
  } catch (error) {
    return { ok: false, code: 'atomicReplaceFailed', reason: `원본을 pre-migration으로 옮기지 못함: ${errorText(error)}` };
  }
  /** Null, or why the save still lies under the other name. */
  const putBack = (): string | null => {
    try {
      requireNoSidecars(livePath);
      moveFile(setAsidePath, livePath);
      return null;
    } catch (error) {
      return `${errorText(error)}. 원본은 ${setAsidePath}에 남아 있습니다.`;
    }
  };

  try {
    moveFile(workingPath, livePath);
  } catch (error) {
    const reason = errorText(error);
    const stuck = putBack();
    if (stuck === null) return { ok: false, code: 'atomicReplaceFailed', reason: `임시 파일을 원본으로 올리지 못함: ${reason}` };
    return {
      ok: false,
      code: 'rollbackFailed',
      reason: `임시 파일을 원본으로 올리지 못했고(${reason}) 원본 복구도 실패: ${stuck}`,
    };
  }

  const check = checkClosedSave(livePath, openReadOnlyDb, { expectedVersion: targetVersion });
  if (!check.ok) {
    removeDatabaseFile(livePath);
    const stuck = putBack();
    if (stuck === null)
      return { ok: false, code: 'integrityCheckFailed', reason: `교체 후 검증 실패로 원본을 되돌림: ${check.reason}` };
    return { ok: false, code: 'rollbackFailed', reason: `교체 후 검증 실패(${check.reason}) 및 원본 복구 실패: ${stuck}` };
  }
  removeDatabaseFile(setAsidePath);
  return { ok: true };
};
