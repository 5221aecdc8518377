/** What all records of the page that become rows have in common. */

/** Null for a row that is still to be made. Anything but a whole number would miss its row, or its lock. */
export const givenId = (value: unknown): number | null => {
  if (value == null || value === 0) return null;
  if (!Number.isSafeInteger(value)) throw new Error('INVALID_LOCAL_ID');
  return Number(value);
};

export const warnOfServerColumns = (channel: string, names: readonly string[]): void => {
  if (names.length > 0) console.warn(`[${channel}] 서버 권위 컬럼 쓰기 차단:`, names.join(', '));
};
