/** Times for which clients wait before they ask. */

/** Their clocks run a little ahead. */
const EARLY_MS = 10_000;

export const isDue = (time: string, now: number): boolean => Date.parse(time) - EARLY_MS <= now;
