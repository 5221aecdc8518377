import type { ServerMs } from '../rules/times.ts';
import { type Clock, type ClockWithServerTime, systemClock } from './clock.ts';

interface ManualClock extends ClockWithServerTime {
  /** How long each planned call still has to wait, in milliseconds. The next call comes first. */
  readonly waiting: readonly number[];
  /** Lets this much time pass, and runs all calls that come due. */
  advance(ms: number): Promise<void>;
}

/** For tests: a clock that stands still until it is moved. The server's time moves with it. */
export const createManualClock = (start = Date.UTC(2024, 0, 1)): ManualClock => {
  const calls = new Set<{ readonly at: number; readonly call: () => void }>();
  const inOrder = () => [...calls].sort((a, b) => a.at - b.at);
  let passed = 0;
  const after: Clock['after'] = (ms, call) => {
    const entry = { at: passed + ms, call };
    calls.add(entry);
    return () => void calls.delete(entry);
  };
  return {
    get waiting() {
      return inOrder().map(({ at }) => at - passed);
    },
    now: () => start + passed,
    monotonicNow: () => passed,
    serverNow: () => (start + passed) as ServerMs,
    hearServerTime: () => undefined,
    after,
    giveUpAfter: after,
    advance: async (ms) => {
      await settled();
      const end = passed + ms;
      for (let next = inOrder()[0]; next && next.at <= end; next = inOrder()[0]) {
        passed = next.at;
        calls.delete(next);
        next.call();
        await settled();
      }
      passed = end;
      await settled();
    },
  };
};

/** For tests: divides the program's pauses by this factor. Time limits stay, so that a busy computer doesn't exceed them. */
export const shortenPauses =
  (haste: number): Clock['after'] =>
  (ms, call) =>
    systemClock.after(ms / haste, call);

/** Waits until everything has run that doesn't wait for the clock. */
const settled = () => new Promise<void>((resolve) => setImmediate(resolve));
