/** Tells the server's time on a computer whose own clock can be wrong, and can be changed at any moment. */
import type { ServerMs } from './times.ts';

interface MachineClock {
  /** Milliseconds since the epoch. */
  now(): number;
  /** Milliseconds that only grow, whatever happens to `now`. On some systems they stand still while the computer sleeps. */
  monotonicNow(): number;
}

export interface ServerTimeClock {
  /** Returns the computer's own time until `set` has been called. */
  now(): ServerMs;
  /** To be called with the server's current time, in milliseconds since the epoch. */
  set(time: number): void;
  /** Whether the computer's clock has jumped since `set` was called. The server should then be asked for the time again. */
  isDoubtful(): boolean;
}

/** Smaller jumps of the computer's clock are ignored, because systems often correct their clock a little. */
const CLOCK_STEP_MS = 60_000;

export const createServerTimeClock = (machine: MachineClock): ServerTimeClock => {
  let offset = 0;
  /**
   * Returns the difference between both clocks of the computer. It only changes when somebody sets the clock, and on some systems
   * while the computer sleeps.
   */
  const readStep = (): number => machine.now() - machine.monotonicNow();
  let step: number | null = null;
  let isDoubtful = false;

  const followJump = (): void => {
    const jump = step === null ? 0 : readStep() - step;
    if (step === null || Math.abs(jump) <= CLOCK_STEP_MS) return;
    // `offset` is the server's time minus the computer's. A jump back means that somebody has set the clock, so `offset` must
    // change. After a jump forward, `offset` might still be right, because the computer might only have slept. So it only changes
    // if it gets closer to 0: then somebody has probably corrected the clock.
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
