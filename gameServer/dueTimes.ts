/**
 * Checks whether a time has come, such as the end of maintenance. Clients wait for this time before they ask the server to
 * complete the maintenance.
 */

/** A request is accepted up to this much too early, because the client's clock might be fast. */
const EARLY_MS = 10_000;

export const isDue = (time: string, now: number): boolean => Date.parse(time) - EARLY_MS <= now;
