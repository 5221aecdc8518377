/** Tells whether a time that the save keeps in UTC is today, or in this week, by the player's own calendar. */

const zone = /(?:Z|[+-]\d\d:?\d\d)$/i;

/** Reads a time from the save. Without a time zone, it counts as UTC, and without a time of day as midnight. */
export const parseUtcTimestamp = (text: string | null | undefined): Date | null => {
  if (!text) return null;
  const joined = text.trim().replace(' ', 'T');
  const full = joined.includes('T') ? joined : `${joined}T00:00:00`;
  const time = new Date(zone.test(full) ? full : `${full}Z`);
  return Number.isNaN(time.getTime()) ? null : time;
};

export const isUtcTimestampTodayLocal = (text: string | null | undefined, now = new Date()): boolean =>
  parseUtcTimestamp(text)?.toDateString() === now.toDateString();

/** Whether the time is in this week, which began on Monday at 00:00 local time. */
export const isUtcTimestampThisWeekLocal = (text: string | null | undefined, now = new Date()): boolean => {
  const time = parseUtcTimestamp(text);
  const monday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - ((now.getDay() + 6) % 7));
  return time !== null && time >= monday;
};
