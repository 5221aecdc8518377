/** Time as the main process sees it. A test passes a clock that it moves itself. */
export interface Clock {
  /** Milliseconds since the epoch. */
  now(): number;
  /** Milliseconds that only grow, whatever happens to the system time. */
  monotonicNow(): number;
  /** Calls once after this many milliseconds. The returned function cancels that. */
  after(ms: number, call: () => void): () => void;
}

export const systemClock: Clock = {
  now: Date.now,
  monotonicNow: () => performance.now(),
  after: (ms, call) => {
    const timer = setTimeout(call, ms);
    return () => clearTimeout(timer);
  },
};
