import type { ServerMs } from '../../rules/times.ts';
import { combineCleanups } from '../combineCleanups.ts';
import { callAtServerTime } from './callAtServerTime.ts';
import { getUtcNow } from './utcTime.ts';

/** Does what is due now. Returns the time at which there will be something to do again, or `Infinity`. */
type Look = (now: ServerMs) => number;
type Follow = (react: () => void) => () => void;

/** The delay after the due time. The server refuses requests that come early, and its clock is known only roughly. */
const PATIENCE_MS = 500;

/**
 * Calls `look` now, after each of the `changes`, and at the time that `look` has returned. Returns the function that ends the
 * calls.
 */
export const runWhenDue = (look: Look, changes: readonly Follow[]): (() => void) => {
  let cancel = (): void => undefined;
  const lookNow = (): void => {
    const next = look(getUtcNow());
    cancel();
    if (next < Number.POSITIVE_INFINITY) cancel = callAtServerTime((next + PATIENCE_MS) as ServerMs, lookNow);
  };
  // After one of the `changes`, calls `look` only a moment later, because the code that makes the change hasn't finished yet.
  const lookSoon = (): void => {
    cancel();
    cancel = callAtServerTime(getUtcNow(), lookNow);
  };
  const ends = changes.map((follow) => follow(lookSoon));
  lookNow();
  return combineCleanups([...ends, () => cancel()]);
};
