/**
 * The computer's clock may be set in the middle of a flight, by hours when it had stopped. The flight's times are told
 * by it: without this a flight would have stood still, or jumped, for as long.
 */
import { useMissionStore } from '../state/missionStore.ts';

/** What is less a flight doesn't notice. */
const SMALLEST_CHANGE_MS = 1000;
/** Nobody asks for the time so rarely while the computer is awake and somebody flies. */
const LONGEST_QUIET_MS = 300_000;

type Time = number | null;

const moved = (at: Time, byMs: number): Time => (at === null ? null : at + byMs);

/** The times at which the simulator and the aircraft were last seen. */
const moveSightings = (byMs: number): void => {
  const { rewardTiming, flightValidation: known, changeProgress } = useMissionStore.getState();
  changeProgress('rewardTiming', { lastConnAt: moved(rewardTiming.lastConnAt, byMs) });
  changeProgress('flightValidation', {
    lastValidatedAt: moved(known.lastValidatedAt, byMs),
    disconnectedAt: moved(known.disconnectedAt, byMs),
    checkpointAt: moved(known.checkpointAt, byMs),
    restartWindowAnchorAt: moved(known.restartWindowAnchorAt ?? null, byMs),
  });
};

const moveMissionTimes = (byMs: number): void => {
  moveSightings(byMs);
  const { flightValidation, aiProgressGate, rewardTiming, landingDetection, changeProgress } = useMissionStore.getState();
  const { firstTakeoffAt } = flightValidation;
  changeProgress('rewardTiming', {
    depGreenAt: moved(rewardTiming.depGreenAt, byMs),
    completeBtnActivatedAt: moved(rewardTiming.completeBtnActivatedAt, byMs),
  });
  changeProgress('landingDetection', { flightStartAt: moved(landingDetection.flightStartAt, byMs) });
  changeProgress('aiProgressGate', {
    preflightGraceExpiresAt: moved(aiProgressGate.preflightGraceExpiresAt, byMs),
    postArrivalGraceStartedAt: moved(aiProgressGate.postArrivalGraceStartedAt, byMs),
  });
  if (firstTakeoffAt !== undefined) changeProgress('flightValidation', { firstTakeoffAt: firstTakeoffAt + byMs });
};

/** What the clock showed when the monotonic one began. */
let zeroAt: Time = null;
let askedAt: Time = null;

/** To be called before a flight is judged by the time. */
export const followClock = (now = Date.now(), monotonicNow = performance.now()): void => {
  const changedMs = now - monotonicNow - (zeroAt ?? now - monotonicNow);
  // On Windows the monotonic clock goes on while the computer sleeps, and the simulator with it.
  const quietMs = monotonicNow - (askedAt ?? monotonicNow);
  zeroAt = now - monotonicNow;
  askedAt = monotonicNow;
  if (!useMissionStore.getState().activeMission) return;
  if (Math.abs(changedMs) >= SMALLEST_CHANGE_MS) moveMissionTimes(Math.round(changedMs));
  if (quietMs > LONGEST_QUIET_MS) moveSightings(Math.round(quietMs));
};
