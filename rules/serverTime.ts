/** The server's time on a machine whose own clock may be wrong, and may be set at any moment. */
import type { ServerMs } from './times.ts';

interface MachineClock {
  /** Milliseconds since the epoch. */
  now(): number;
  /** Milliseconds that only grow, whatever happens to `now`. On some systems they stand still while the machine sleeps. */
  monotonicNow(): number;
}

export interface ServerTime {
  /** Until somebody tells the time, the machine is believed. */
  now(): ServerMs;
  /** This is the time at this moment, in milliseconds since the epoch. */
  set(time: number): void;
  /** The machine's clock has jumped since the time was told: better ask again. */
  isDoubtful(): boolean;
}

/** Smaller ones are the clock's own corrections. */
const CLOCK_STEP_MS = 60_000;

export const createServerTime = (machine: MachineClock): ServerTime => {
  let offset = 0;
  /** Jumps when somebody sets the clock, and after some sleeps. */
  const readStep = (): number => machine.now() - machine.monotonicNow();
  let step: number | null = null;
  let isDoubtful = false;

  const followJump = (): void => {
    const jump = step === null ? 0 : readStep() - step;
    if (step === null || Math.abs(jump) <= CLOCK_STEP_MS) return;
    // No sleep puts a clock back, and whoever sets one sets it right. After a sleep the offset still holds.
    if (jump < 0 || Math.abs(offset - jump) < Math.abs(offset)) offset -= jump;
    step += jump;
    isDoubtful = true;
  };

  return {
    now: () => {
      followJump();
      return (machine.now() + offset) as ServerMs;
    },
    set: (time) => {
      offset = time - machine.now();
      step = readStep();
      isDoubtful = false;
    },
    isDoubtful: () => {
      followJump();
      return isDoubtful;
    },
  };
};
