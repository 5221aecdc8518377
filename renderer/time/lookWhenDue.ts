import type { ServerMs } from '../../rules/times.ts';
import { atServerTime } from './atServerTime.ts';
import { getUtcNow } from './utcTime.ts';

/** Gives when the next thing is due, if nothing changes before. */
type Look = (now: ServerMs) => number;
type Follow = (react: () => void) => () => void;

/** The server refuses whoever comes early, and nobody knows its clock to the moment. */
const PATIENCE_MS = 500;

/** Looks now, after each change, and when the last look said so. Gives the function that ends it. */
export const lookWhenDue = (look: Look, changes: readonly Follow[]): (() => void) => {
  let cancel = (): void => undefined;
  const lookNow = (): void => {
    const next = look(getUtcNow());
    cancel();
    if (next < Number.POSITIVE_INFINITY) cancel = atServerTime((next + PATIENCE_MS) as ServerMs, lookNow);
  };
  // Not at once: whoever changes the stores hasn't finished yet.
  const lookSoon = (): void => {
    cancel();
    cancel = atServerTime(getUtcNow(), lookNow);
  };
  const ends = changes.map((follow) => follow(lookSoon));
  lookNow();
  return () => {
    for (const end of ends) end();
    cancel();
  };
};
