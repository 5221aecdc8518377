import { getUtcNow } from './utcTime.ts';

const MINUTE_MS = 60_000;

const calls = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

const beat = (): void => {
  // Counted anew each time: the clock may have been put right meanwhile.
  timer = setTimeout(beat, MINUTE_MS - (getUtcNow() % MINUTE_MS));
  // Whom an earlier one has ended isn't called, nor who has come only now.
  for (const call of [...calls]) if (calls.has(call)) call();
};

/**
 * Calls at each whole minute, and gives the function that ends it. All who look at the clock now and then do it here
 * together: to wake the page costs the simulator more than what is done then.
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
  calls.add(own);
  timer ??= setTimeout(beat, MINUTE_MS - (getUtcNow() % MINUTE_MS));
  return () => {
    calls.delete(own);
    if (calls.size > 0) return;
    clearTimeout(timer);
    timer = undefined;
  };
};
