/** Reads and writes times as the server and the save do. Numbers are milliseconds since the epoch. */

/** A time by the server's clock: either sent by the server, or the current time to compare it with. */
export type ServerMs = number & { readonly clock: 'server' };

/**
 * A time by the clock of the player's computer, which might be wrong. Use it for times that only the save contains, such as when
 * an offer was generated. Plain numbers are accepted here, but a `ServerMs` isn't.
 */
export type ComputerClockMs = number & { readonly clock?: 'local' };

/** Returns a text such as "05". */
export const twoDigits = (value: number): string => String(value).padStart(2, '0');

const databaseTime = /^(\d{4}-\d\d-\d\d) (\d\d:\d\d:\d\d)$/;

/**
 * Reads ISO times, and the form "2026-05-04 12:00:00". Databases write UTC in that form, but `Date.parse` would take it for local
 * time. Returns NaN for an unreadable string.
 */
export const parseServerTimeMs = (text: string): ServerMs => Date.parse(text.replace(databaseTime, '$1T$2Z')) as ServerMs;

/** Returns the Monday with which the current UTC week began, as "2026-05-04". */
export const getLastMondayUtc = (now: number): string => {
  const day = new Date(now);
  day.setUTCDate(day.getUTCDate() - ((day.getUTCDay() + 6) % 7));
  return day.toISOString().slice(0, 10);
};
