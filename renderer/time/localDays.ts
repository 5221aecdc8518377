/** Days and weeks of the player's own calendar, for times that the save keeps in UTC. */

const zone = /(?:Z|[+-]\d\d:?\d\d)$/i;

/** Without a zone it is UTC; a bare date is its midnight. */
export const parseUtcTimestamp = (text: string | null | undefined): Date | null => {
  if (!text) return null;
  const joined = text.trim().replace(' ', 'T');
  const full = joined.includes('T') ? joined : `${joined}T00:00:00`;
  const time = new Date(zone.test(full) ? full : `${full}Z`);
  return Number.isNaN(time.getTime()) ? null : time;
};

export const isUtcTimestampTodayLocal = (text: string | null | undefined, now = new Date()): boolean =>
  parseUtcTimestamp(text)?.toDateString() === now.toDateString();

/** Since the last Monday, 00:00. */
export const isUtcTimestampThisWeekLocal = (text: string | null | undefined, now = new Date()): boolean => {
  const time = parseUtcTimestamp(text);
  const monday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - ((now.getDay() + 6) % 7));
  return time !== null && time >= monday;
};
