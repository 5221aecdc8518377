/** Checks the records that the page sends before they become rows of the save. */

/**
 * Returns the id of the row that the page wants to change, or null for a new row. Throws when the id isn't a whole number: a
 * string, for example, could get past the check whether the crew is flying.
 */
export const readRowId = (value: unknown): number | null => {
  if (value == null || value === 0) return null;
  if (!Number.isSafeInteger(value)) throw new Error('INVALID_LOCAL_ID');
  return Number(value);
};

export const warnAboutRefusedColumns = (channel: string, names: readonly string[]): void => {
  if (names.length > 0) console.warn(`[${channel}] 서버 권위 컬럼 쓰기 차단:`, names.join(', '));
};
