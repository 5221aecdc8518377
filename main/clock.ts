/** The clock of the main process. Tests replace it by one that they move themselves. */
import { AsyncLocalStorage } from 'node:async_hooks';
import { createServerTimeClock } from '../rules/serverTimeClock.ts';
import { parseServerTimeMs, type ServerMs } from '../rules/times.ts';

export interface Clock {
  /** Milliseconds since the epoch. */
  now(): number;
  /** Milliseconds that never go back, even if the system time is changed. */
  monotonicNow(): number;
  /**
   * Runs `call` once after this many milliseconds, and returns the function that cancels it. `call` belongs to the account and
   * save of that later moment, not to the caller's.
   */
  after(ms: number, call: () => void): () => void;
  /** Like `after`, but for time limits, such as how long to wait for the server. Tests shorten `after`, but not this. */
  giveUpAfter(ms: number, call: () => void): () => void;
}

/** Runs timers without the caller's request context (account and save), because that account may have signed out by then. */
const onNobodysBehalf = AsyncLocalStorage.snapshot();

const after: Clock['after'] = (ms, call) => {
  const timer = setTimeout(onNobodysBehalf, ms, call);
  return () => clearTimeout(timer);
};

export const systemClock: Clock = {
  now: Date.now,
  monotonicNow: () => performance.now(),
  after,
  giveUpAfter: after,
};

/** The clock of the whole program, which also follows the server's time. */
export interface ClockWithServerTime extends Clock {
  /** The server's current time, for comparisons with times that the server has set. */
  serverNow(): ServerMs;
  /** Sets the server's time to the time in an answer that has just arrived. A string that isn't a time is ignored. */
  hearServerTime(text: unknown): void;
}

export const createClockWithServerTime = (computerClock: Clock): ClockWithServerTime => {
  const time = createServerTimeClock(computerClock);
  return {
    ...computerClock,
    serverNow: time.now,
    hearServerTime: (text) => {
      const told = parseServerTimeMs(String(text));
      if (Number.isFinite(told)) time.set(told);
    },
  };
};
