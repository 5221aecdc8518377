import type { ServerMs } from '../../rules/times.ts';
import { getUtcNow } from './utcTime.ts';

/** The time may be measured or corrected while somebody waits; no timer can wait for weeks either. */
const LOOK_MS = 60_000;

/** Calls once it is that late, right after this when it has been. The returned function cancels that. */
export const atServerTime = (time: ServerMs, call: () => void): (() => void) => {
  const wait = () => setTimeout(look, Math.min(LOOK_MS, Math.max(0, time - getUtcNow()) || 0));
  const look = (): void => {
    if (time > getUtcNow()) timer = wait();
    else call();
  };
  let timer = wait();
  return () => clearTimeout(timer);
};
