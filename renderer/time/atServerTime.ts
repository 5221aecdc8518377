import type { ServerMs } from '../../rules/times.ts';
import { eachMinute } from './eachMinute.ts';
import { getUtcNow } from './utcTime.ts';

const LONGEST_TIMER_MS = 2 ** 31 - 1;

/** Calls once it is that late, right after this when it has been. The returned function cancels that. */
export const atServerTime = (time: ServerMs, call: () => void): (() => void) => {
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
  // The time may be measured or corrected while somebody waits, and the computer may sleep.
  const stopLooking = eachMinute(look);
  return cancel;
};
