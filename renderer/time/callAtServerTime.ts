import type { ServerMs } from '../../rules/times.ts';
import { callEachMinute } from './callEachMinute.ts';
import { getUtcNow } from './utcTime.ts';

const LONGEST_TIMER_MS = 2 ** 31 - 1;

/**
 * Calls `call` once, at `time`. If `time` has already passed, calls it right after this function returns. Returns the function
 * that cancels the call.
 */
export const callAtServerTime = (time: ServerMs, call: () => void): (() => void) => {
  let timer: ReturnType<typeof setTimeout>;
  const wait = (): void => {
    timer = setTimeout(look, Math.min(Math.max(0, time - getUtcNow()) || 0, LONGEST_TIMER_MS));
  };
  const cancel = (): void => {
    clearTimeout(timer);
    stopLooking();
  };
  const look = (): void => {
    clearTimeout(timer);
    if (time > getUtcNow()) {
      wait();
      return;
    }
    cancel();
    call();
  };
  wait();
  // Also looks at the clock each minute: a single long timer would fire too late after the computer has slept, or after its clock
  // was corrected.
  const stopLooking = callEachMinute(look);
  return cancel;
};
