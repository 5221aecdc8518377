/** Times as the server and the databases write them: ISO texts, or "2026-05-01 10:00:00", which means UTC. */

const WITHOUT_ZONE = /^(\d{4}-\d\d-\d\d)[ T](\d\d:\d\d:\d\d(?:\.\d+)?)$/;

/** Milliseconds since the epoch; NaN when the text is no time. */
export const parseServerTimeMs = (raw: string): number => Date.parse(raw.replace(WITHOUT_ZONE, '$1T$2Z'));
