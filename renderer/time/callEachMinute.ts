import { isWindowVisible, onWindowVisibilityOrFocusChange } from '../attention.ts';
import { getUtcNow } from './utcTime.ts';

const MINUTE_MS = 60_000;
const UNSEEN_MS = 30 * MINUTE_MS;

const calls = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;
let unfollow = (): void => undefined;
/** When `calls` last ran while the page was visible, in milliseconds since the epoch. */
let calledAt = 0;

const countMinutes = (time: number): number => Math.floor(time / MINUTE_MS);

const waitForNext = (): void => {
  clearTimeout(timer);
  const stepMs = isWindowVisible() ? MINUTE_MS : UNSEEN_MS;
  // The clock is read again for each timer, because it might have been corrected since the last timer was set.
  timer = setTimeout(beat, stepMs - (getUtcNow() % stepMs));
};

const beat = (): void => {
  if (isWindowVisible()) calledAt = getUtcNow();
  waitForNext();
  // A callback can add or remove others. Removed ones are skipped, and added ones wait for the next minute.
  for (const call of [...calls]) if (calls.has(call)) call();
};

/** Runs `calls` at once when the player comes back and another minute has begun. Otherwise only sets the timer again. */
const react = (): void => {
  if (isWindowVisible() && countMinutes(getUtcNow()) !== countMinutes(calledAt)) beat();
  else waitForNext();
};

/**
 * Calls `call` at each whole minute while the player can see the page, otherwise at each half hour. Returns the function that
 * ends the calls. All code that regularly checks the time shares this one timer, because waking the page slows the simulator down
 * more than the checks themselves.
 */
export const callEachMinute = (call: () => void): (() => void) => {
  const own = () => {
    try {
      call();
    } catch (error) {
      // One call that fails must not keep the others from running.
      console.error('[clock]', error);
    }
  };
  if (calls.size === 0) {
    calledAt = getUtcNow();
    unfollow = onWindowVisibilityOrFocusChange(react);
    waitForNext();
  }
  calls.add(own);
  return () => {
    calls.delete(own);
    if (calls.size > 0) return;
    unfollow();
    clearTimeout(timer);
  };
};
