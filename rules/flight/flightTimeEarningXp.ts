/**
 * Counts the flight time that earns experience: time flown with live telemetry, not time on the clock. `at` is always the
 * monotonic clock of the page, in milliseconds.
 */
import type { FlightTimeForXp } from '../records/missionProgress.ts';
import { MISSION_TELEMETRY_FRESH_MS } from './telemetryChecks.ts';

const SAVE_INTERVAL_MS = 5000;

/** When the flight time was last counted. This isn't saved, so the time while the program is closed doesn't count. */
interface LastObservation {
  readonly at: number;
  readonly active: boolean;
  readonly savedAt: number;
}
const lastObservations = new WeakMap<FlightTimeForXp, LastObservation>();

export const createMissionXpTiming = (): FlightTimeForXp => ({ started: false, elapsedSec: 0, settledSec: null });

interface Observed {
  readonly timing: FlightTimeForXp;
  /** Whether the flight time should be saved now. */
  readonly isDue: boolean;
}

export const observeMissionXpTiming = (timing: FlightTimeForXp, at: number, allowed: boolean, mayStart = false): Observed => {
  if (timing.settledSec !== null) return { timing, isDue: false };
  const starts = !timing.started && allowed && mayStart;
  const started = timing.started || starts;
  const active = allowed && started;
  const last = lastObservations.get(timing);
  const isFollowed = active && last?.active && at - last.at <= MISSION_TELEMETRY_FRESH_MS;
  const elapsedSec = timing.elapsedSec + (isFollowed ? Math.max(0, at - last.at) / 1000 : 0);
  const isDue = starts || (active && last !== undefined && at - last.savedAt >= SAVE_INTERVAL_MS);
  const next = starts || elapsedSec !== timing.elapsedSec ? { ...timing, started, elapsedSec } : timing;
  lastObservations.set(next, { at, active, savedAt: isDue || !last ? at : last.savedAt });
  return { timing: next, isDue };
};

/** Returns the flight time counted until now. If the count hasn't started yet, this call doesn't start it. */
export const sampleMissionXpTiming = (timing: FlightTimeForXp, at: number): FlightTimeForXp =>
  observeMissionXpTiming(timing, at, lastObservations.get(timing)?.active ?? false).timing;

export const getWholeSecondsEarningXp = ({ settledSec, elapsedSec }: FlightTimeForXp): number =>
  settledSec ?? Math.floor(elapsedSec);

/** To be called when the flight is over. Afterwards, the counted flight time no longer changes. */
export const freezeMissionXpTiming = (timing: FlightTimeForXp, at: number): FlightTimeForXp => {
  const counted = sampleMissionXpTiming(timing, at);
  return { ...counted, settledSec: getWholeSecondsEarningXp(counted) };
};

const secondsOrZero = (value: unknown): number => (typeof value === 'number' && Number.isFinite(value) && value >= 0 ? value : 0);

/** Restores the stored flight time. Older versions stored only whether the flight had begun, and how long it lasted. */
export const restoreMissionXpTiming = (
  stored: Partial<FlightTimeForXp> | null | undefined,
  olderStarted = false,
  olderElapsedSec = 0,
): FlightTimeForXp => ({
  started: stored ? stored.started === true : olderStarted,
  elapsedSec: secondsOrZero(stored?.elapsedSec ?? olderElapsedSec),
  settledSec: stored?.settledSec == null ? null : secondsOrZero(stored.settledSec),
});
