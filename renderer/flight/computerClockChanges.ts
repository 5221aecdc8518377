/**
 * Corrects the flight's times when the computer's clock is changed during a flight, or when the computer has slept. Otherwise the
 * flight would seem to stand still, or to jump.
 */
import { useMissionStore } from '../state/missionStore.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';

/** Smaller changes of the clock don't matter to a flight. */
const SMALLEST_CHANGE_MS = 1000;
/** `correctFlightTimes` is called more often than this while somebody flies. A longer gap means that the computer was asleep. */
const LONGEST_QUIET_MS = 300_000;

type Time = number | null;

const moved = (at: Time, byMs: number): Time => (at === null ? null : at + byMs);

/** Adds `byMs` to the times at which the simulator and the aircraft were last seen. */
const moveSightings = (byMs: number): void => {
  const { rewardTiming, flightValidation: known, changeProgress } = useMissionStore.getState();
  changeProgress('rewardTiming', { lastConnAt: moved(rewardTiming.lastConnAt, byMs) });
  changeProgress('flightValidation', {
    lastValidatedAt: moved(known.lastValidatedAt, byMs),
    disconnectedAt: moved(known.disconnectedAt, byMs),
    checkpointAt: moved(known.checkpointAt, byMs),
    restartWindowAnchorAt: moved(known.restartWindowAnchorAt ?? null, byMs),
  });
  // After a restart in a pause, this sample is judged only when the pause ends.
  const { firstFlightReadyData: first } = useSimConnectStore.getState();
  if (first) useSimConnectStore.setState({ firstFlightReadyData: { ...first, receivedAt: first.receivedAt + byMs } });
};

/** Adds `byMs` to the time at which the flight began, and to the other times that are compared with it. */
export const moveFlightStart = (byMs: number): void => {
  const { rewardTiming, landingDetection, changeProgress } = useMissionStore.getState();
  changeProgress('rewardTiming', {
    depGreenAt: moved(rewardTiming.depGreenAt, byMs),
    completeBtnActivatedAt: moved(rewardTiming.completeBtnActivatedAt, byMs),
  });
  changeProgress('landingDetection', { flightStartAt: moved(landingDetection.flightStartAt, byMs) });
};

const moveMissionTimes = (byMs: number): void => {
  moveSightings(byMs);
  moveFlightStart(byMs);
  const { flightValidation, aiProgressGate, changeProgress } = useMissionStore.getState();
  const { firstTakeoffAt } = flightValidation;
  changeProgress('aiProgressGate', {
    preflightGraceExpiresAt: moved(aiProgressGate.preflightGraceExpiresAt, byMs),
    postArrivalGraceStartedAt: moved(aiProgressGate.postArrivalGraceStartedAt, byMs),
  });
  if (firstTakeoffAt !== undefined) changeProgress('flightValidation', { firstTakeoffAt: firstTakeoffAt + byMs });
};

/** The computer's time, in milliseconds since the epoch, at which the monotonic clock began. */
let zeroAt: Time = null;
let askedAt: Time = null;

/** Corrects the flight's times if the clock has changed. To be called before anything compares these times with the present. */
export const correctFlightTimes = (now = Date.now(), monotonicNow = performance.now()): void => {
  const changedMs = now - monotonicNow - (zeroAt ?? now - monotonicNow);
  // On Windows the monotonic clock goes on while the computer sleeps, so only a long gap between two calls shows that it slept.
  const quietMs = monotonicNow - (askedAt ?? monotonicNow);
  zeroAt = now - monotonicNow;
  askedAt = monotonicNow;
  if (!useMissionStore.getState().activeMission) return;
  if (Math.abs(changedMs) >= SMALLEST_CHANGE_MS) moveMissionTimes(Math.round(changedMs));
  if (quietMs > LONGEST_QUIET_MS) moveSightings(Math.round(quietMs));
};
