/**
 * Counts the flight time that is paid with experience: time flown with live telemetry, not time on the clock.
 * `at` is always the monotonic clock of the page, in milliseconds.
 */
import type { XpTiming } from '../records/missionProgress.ts';
import { MISSION_TELEMETRY_FRESH_MS } from './telemetryChecks.ts';

const SAVE_INTERVAL_MS = 5000;

/** Of this run of the program: a restored counter begins without it, and the time between isn't counted. */
interface LastObservation {
  readonly at: number;
  readonly active: boolean;
  readonly savedAt: number;
}
const lastObservations = new WeakMap<XpTiming, LastObservation>();

export const createMissionXpTiming = (): XpTiming => ({ started: false, elapsedSec: 0, settledSec: null });

/** Changes the counter in place. True when it should be saved now. */
export const observeMissionXpTiming = (timing: XpTiming, at: number, allowed: boolean, mayStart = false): boolean => {
  if (timing.settledSec !== null) return false;
  const starts = !timing.started && allowed && mayStart;
  if (starts) timing.started = true;

  const active = allowed && timing.started;
  const last = lastObservations.get(timing);
  if (active && last?.active && at - last.at <= MISSION_TELEMETRY_FRESH_MS) {
    timing.elapsedSec += Math.max(0, at - last.at) / 1000;
  }
  const save = starts || (active && last !== undefined && at - last.savedAt >= SAVE_INTERVAL_MS);
  lastObservations.set(timing, { at, active, savedAt: save || !last ? at : last.savedAt });
  return save;
};

/** Whole seconds until now. */
export const sampleMissionXpTiming = (timing: XpTiming, at: number): number => {
  observeMissionXpTiming(timing, at, lastObservations.get(timing)?.active ?? false);
  return timing.settledSec ?? Math.floor(timing.elapsedSec);
};

/** The flight is over: what is counted now stays. */
export const freezeMissionXpTiming = (timing: XpTiming, at: number): number => {
  timing.settledSec = sampleMissionXpTiming(timing, at);
  return timing.settledSec;
};

const secondsOrZero = (value: unknown): number => (typeof value === 'number' && Number.isFinite(value) && value >= 0 ? value : 0);

/** Records from before there was a counter tell only whether the flight had begun and for how long it lasted. */
export const restoreMissionXpTiming = (
  stored: Partial<XpTiming> | null | undefined,
  olderStarted = false,
  olderElapsedSec = 0,
): XpTiming => ({
  started: stored ? stored.started === true : olderStarted,
  elapsedSec: secondsOrZero(stored?.elapsedSec ?? olderElapsedSec),
  settledSec: stored?.settledSec == null ? null : secondsOrZero(stored.settledSec),
});
