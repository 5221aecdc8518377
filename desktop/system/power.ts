/**
 * Tells when the computer goes to sleep and wakes. Where the system doesn't announce it, both are told
 * after waking, from the gap that the sleep left between two ticks.
 */
import { uptime } from 'node:os';
import { watchLogind } from './logind.ts';

type PowerListener = (event: 'suspend' | 'resume') => void;

/** Milliseconds of two clocks that don't follow a change of the system time. */
interface ClockReadings {
  /** Counts a sleep. */
  readonly uptime: number;
  /** Stands still during a sleep on Linux, and counts it on Windows and macOS. */
  readonly monotonic: number;
}

const tickMs = 5000;
const shortestGapMs = 2000;
// Far more than busy work ever holds up a tick.
const lateTickMs = 30_000;

export const sleptBetween = (before: ClockReadings, after: ClockReadings, monotonicCountsSleep: boolean): boolean => {
  const passed = after.monotonic - before.monotonic;
  if (monotonicCountsSleep) return passed - tickMs >= lateTickMs;
  return after.uptime - before.uptime - passed >= shortestGapMs;
};

const readSystemClocks = (): ClockReadings => ({ uptime: uptime() * 1000, monotonic: performance.now() });

/** The returned function ends the watch. */
export const watchPower = (listener: PowerListener, readClocks = readSystemClocks): (() => void) => {
  const onLinux = process.platform === 'linux';
  const logind = onLinux ? watchLogind(listener) : null;
  let before = readClocks();
  const timer = setInterval(() => {
    const after = readClocks();
    const slept = sleptBetween(before, after, !onLinux);
    before = after;
    if (!slept || logind?.announces()) return;
    listener('suspend');
    listener('resume');
  }, tickMs).unref();
  return () => {
    clearInterval(timer);
    logind?.stop();
  };
};
