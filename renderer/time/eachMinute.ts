import { followAttention, isSeen } from '../attention.ts';
import { getUtcNow } from './utcTime.ts';

const MINUTE_MS = 60_000;
const UNSEEN_MS = 30 * MINUTE_MS;

const calls = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;
let unfollow = (): void => undefined;
/** While somebody saw it. */
let calledAt = 0;

const countMinutes = (time: number): number => Math.floor(time / MINUTE_MS);

const waitForNext = (): void => {
  clearTimeout(timer);
  const stepMs = isSeen() ? MINUTE_MS : UNSEEN_MS;
  // Counted anew each time: the clock may have been put right meanwhile.
  timer = setTimeout(beat, stepMs - (getUtcNow() % stepMs));
};

const beat = (): void => {
  if (isSeen()) calledAt = getUtcNow();
  waitForNext();
  // Whom an earlier one has ended isn't called, nor who has come only now.
  for (const call of [...calls]) if (calls.has(call)) call();
};

/** Whoever comes back sees no minute that has passed. */
const react = (): void => {
  if (isSeen() && countMinutes(getUtcNow()) !== countMinutes(calledAt)) beat();
  else waitForNext();
};

/**
 * Calls at each whole minute while somebody sees the page, else at each half hour, and gives the function that ends it.
 * All who look at the clock now and then do it here together: to wake the page costs the simulator more than what is
 * done then.
 */
export const eachMinute = (call: () => void): (() => void) => {
  const own = () => {
    try {
      call();
    } catch (error) {
      // The others are called all the same.
      console.error('[clock]', error);
    }
  };
  if (calls.size === 0) {
    calledAt = getUtcNow();
    unfollow = followAttention(react);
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
