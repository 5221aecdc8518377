/** The server's clock and random numbers. A test can move the clock forward, and make the same random numbers come again. */
import type { ServerMs } from '../rules/times.ts';

export interface ServerClock {
  now(): ServerMs;
  /** Moves the clock forward, by whole milliseconds. Several calls add up. */
  advance(ms: number): void;
  reset(): void;
}

export const createServerClock = (systemNow: () => number = Date.now): ServerClock => {
  let ahead = 0;
  return {
    now: () => (systemNow() + ahead) as ServerMs,
    advance: (ms) => {
      ahead += Math.round(ms);
    },
    reset: () => {
      ahead = 0;
    },
  };
};

export interface RandomNumberGenerator {
  /** Returns a random number from 0 to below 1. */
  readonly next: () => number;
  /** After the same seed, `next` returns the same numbers again. */
  seed(seed: number): void;
}

export const createRandomNumberGenerator = (firstSeed: number): RandomNumberGenerator => {
  let state = firstSeed >>> 0;
  return {
    next: () => {
      state = (state + 0x6d2b79f5) >>> 0;
      let mixed = Math.imul(state ^ (state >>> 15), state | 1);
      mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
      return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
    },
    seed: (seed) => {
      state = seed >>> 0;
    },
  };
};
