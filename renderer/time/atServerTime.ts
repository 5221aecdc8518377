import type { ServerMs } from '../../rules/times.ts';
import { eachMinute } from './eachMinute.ts';
import { getUtcNow } from './utcTime.ts';

const MINUTE_MS = 60_000;

/** Calls once it is that late, right after this when it has been. The returned function cancels that. */
export const atServerTime = (time: ServerMs, call: () => void): (() => void) => {
  let cancel = (): void => undefined;
  const wait = (): void => {
    const left = Math.max(0, time - getUtcNow()) || 0;
    if (left > MINUTE_MS) {
      // The time may be measured or corrected while somebody waits; no timer can wait for weeks either.
      cancel = eachMinute(look);
      return;
    }
    const timer = setTimeout(look, left);
    cancel = () => clearTimeout(timer);
  };
  const look = (): void => {
    cancel();
    if (time > getUtcNow()) wait();
    else call();
  };
  wait();
  return () => cancel();
};
