/** Keeps a backend that has gone wild from drowning the window in samples. */
import type { Clock } from '../clock.ts';

// The page asks for 50 a second at most.
const samplesPerSecond = 200;
// What has queued up while this process was busy, or the computer asleep, still passes.
const savedUp = 6000;

/** Gives a function that counts one sample and says whether it may pass. */
export const createSampleLimit = (clock: Pick<Clock, 'monotonicNow'>): (() => boolean) => {
  let left = savedUp;
  let countedAt = clock.monotonicNow();
  return () => {
    const now = clock.monotonicNow();
    left = Math.min(savedUp, left + ((now - countedAt) / 1000) * samplesPerSecond);
    countedAt = now;
    if (left < 1) return false;
    left -= 1;
    return true;
  };
};
