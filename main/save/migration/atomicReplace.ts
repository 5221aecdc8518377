/** Replaces the save by its migrated copy. The old save is kept under another name until the copy has passed its check. */
import type { Database } from 'better-sqlite3';
import { moveFile } from '../../../desktop/system/retryWhileInUse.ts';
import { errorText } from '../../errorText.ts';
import { removeDatabaseFile, removeSidecarsOrThrow } from '../saveFiles.ts';
import { checkIntegrityOfClosedSave } from '../walFile.ts';

type ReplaceResult =
  | { readonly ok: true }
  | {
      readonly ok: false;
      readonly code: 'atomicReplaceFailed' | 'integrityCheckFailed' | 'rollbackFailed';
      readonly reason: string;
    };

/**
 * Moves the save to `setAsidePath`, and the migrated copy into its place. None of the files may be open. If the program is killed
 * meanwhile, its next start restores the save.
 */
export const atomicReplace = (
  livePath: string,
  workingPath: string,
  setAsidePath: string,
  openReadOnlyDb: (dbPath: string) => Database,
  targetVersion: number,
): ReplaceResult => {
  try {
    removeSidecarsOrThrow(livePath);
    moveFile(livePath, setAsidePath);
  } catch (error) {
    return { ok: false, code: 'atomicReplaceFailed', reason: `원본을 pre-migration으로 옮기지 못함: ${errorText(error)}` };
  }
  /** Moves the old save back to its place. Returns null, or the reason why that failed. */
  const putBack = (): string | null => {
    try {
      removeSidecarsOrThrow(livePath);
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

  const check = checkIntegrityOfClosedSave(livePath, openReadOnlyDb, { expectedVersion: targetVersion });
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
