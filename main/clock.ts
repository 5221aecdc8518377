/** Time as the main process sees it. A test passes a clock that it moves itself. */
import { AsyncLocalStorage } from 'node:async_hooks';

export interface Clock {
  /** Milliseconds since the epoch. */
  now(): number;
  /** Milliseconds that only grow, whatever happens to the system time. */
  monotonicNow(): number;
  /** Calls once after this many milliseconds, on nobody's behalf. The returned function cancels that. */
  after(ms: number, call: () => void): () => void;
}

/** Whoever sets a timer may have signed out when it is due: it must not go on in his name. */
const onNobodysBehalf = AsyncLocalStorage.snapshot();

export const systemClock: Clock = {
  now: Date.now,
  monotonicNow: () => performance.now(),
  after: (ms, call) => {
    const timer = setTimeout(onNobodysBehalf, ms, call);
    return () => clearTimeout(timer);
  },
};
