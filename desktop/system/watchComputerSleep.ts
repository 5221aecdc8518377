/**
 * Reports when the computer goes to sleep and wakes. Where the system doesn't announce sleep, both are reported after waking: the
 * sleep shows as a gap between two ticks of a timer.
 */
import { uptime } from 'node:os';
import { watchLinuxSleep } from './watchLinuxSleep.ts';

type PowerListener = (event: 'suspend' | 'resume') => void;

/** The readings of two clocks, in milliseconds. Changing the system time doesn't change them. */
interface ClockReadings {
  /** Goes on while the computer sleeps. */
  readonly uptime: number;
  /** Stops while the computer sleeps on Linux, but not on Windows and macOS. */
  readonly monotonic: number;
}

const tickMs = 5000;
const shortestGapMs = 2000;
// A tick that is this late means that the computer slept, since no work blocks the program for so long.
const lateTickMs = 30_000;

export const hasComputerSlept = (before: ClockReadings, after: ClockReadings, monotonicCountsSleep: boolean): boolean => {
  const passed = after.monotonic - before.monotonic;
  if (monotonicCountsSleep) return passed - tickMs >= lateTickMs;
  return after.uptime - before.uptime - passed >= shortestGapMs;
};

const readSystemClocks = (): ClockReadings => ({ uptime: uptime() * 1000, monotonic: performance.now() });

/** Calls the listener when the computer goes to sleep or wakes, until the returned function is called. */
export const watchComputerSleep = (listener: PowerListener, readClocks = readSystemClocks): (() => void) => {
  const onLinux = process.platform === 'linux';
  const logind = onLinux ? watchLinuxSleep(listener) : null;
  let before = readClocks();
  const timer = setInterval(() => {
    const after = readClocks();
    const slept = hasComputerSlept(before, after, !onLinux);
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
