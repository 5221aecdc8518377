/** Times as the server and the save write them. Milliseconds since the epoch. */

/** By the server's clock: its own times, and the moment that they are compared with. */
export type ServerMs = number & { readonly clock: 'server' };

/**
 * By the clock of the player's machine, which may be wrong: it dates what only the save knows, such as lists of offers, and
 * judges it too. Plain numbers pass, the server's don't.
 */
export type LocalMs = number & { readonly clock?: 'local' };

/** "05" */
export const twoDigits = (value: number): string => String(value).padStart(2, '0');

const databaseTime = /^(\d{4}-\d\d-\d\d) (\d\d:\d\d:\d\d)$/;

/** A database writes UTC without a zone, which `Date.parse` would take for local time. NaN when unreadable. */
export const parseServerTimeMs = (text: string): ServerMs => Date.parse(text.replace(databaseTime, '$1T$2Z')) as ServerMs;

/** The Monday with which the current UTC week began, as "2026-05-04". */
export const getLastMondayUtc = (now: number): string => {
  const day = new Date(now);
  day.setUTCDate(day.getUTCDate() - ((day.getUTCDay() + 6) % 7));
  return day.toISOString().slice(0, 10);
};
