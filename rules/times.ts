/** Times as the server and the save write them. Milliseconds since the epoch. */

const databaseTime = /^(\d{4}-\d\d-\d\d) (\d\d:\d\d:\d\d)$/;

/** A database writes UTC without a zone, which `Date.parse` would take for local time. NaN when unreadable. */
export const parseServerTimeMs = (text: string): number => Date.parse(text.replace(databaseTime, '$1T$2Z'));

/** The Monday with which the current UTC week began, as "2026-05-04". */
export const getLastMondayUtc = (now: number): string => {
  const day = new Date(now);
  day.setUTCDate(day.getUTCDate() - ((day.getUTCDay() + 6) % 7));
  return day.toISOString().slice(0, 10);
};
