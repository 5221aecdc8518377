/** Limits how many telemetry samples reach the window, in case a faulty backend sends far too many. */
import type { Clock } from '../clock.ts';

// The limit is well above the 50 samples a second that the page asks for at most.
const samplesPerSecond = 200;
// How many samples may come at once. They queue up while this process is busy or the computer is asleep.
const savedUp = 6000;

/** Returns a function to be called for each sample. It returns false when the sample exceeds the limit, and has to be dropped. */
export const createTelemetryRateLimit = (clock: Pick<Clock, 'monotonicNow'>): (() => boolean) => {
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
