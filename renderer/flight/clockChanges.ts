/**
 * The computer's clock may be set in the middle of a flight, by hours when it had stopped. The flight's times are told
 * by it: without this a flight would have stood still, or jumped, for as long.
 */
import { useMissionStore } from '../state/missionStore.ts';

/** What is less a flight doesn't notice. */
const SMALLEST_CHANGE_MS = 1000;

type Time = number | null;

const moveMissionTimes = (byMs: number): void => {
  const move = (at: Time): Time => (at === null ? null : at + byMs);
  const {
    activeMission,
    flightValidation: known,
    aiProgressGate: gate,
    rewardTiming,
    landingDetection,
  } = useMissionStore.getState();
  if (!activeMission) return;
  const { depGreenAt, completeBtnActivatedAt, lastConnAt } = rewardTiming;
  Object.assign(rewardTiming, {
    depGreenAt: move(depGreenAt),
    completeBtnActivatedAt: move(completeBtnActivatedAt),
    lastConnAt: move(lastConnAt),
  });
  landingDetection.flightStartAt = move(landingDetection.flightStartAt);
  useMissionStore.setState({
    aiProgressGate: {
      ...gate,
      preflightGraceExpiresAt: move(gate.preflightGraceExpiresAt),
      postArrivalGraceStartedAt: move(gate.postArrivalGraceStartedAt),
    },
    flightValidation: {
      ...known,
      lastValidatedAt: move(known.lastValidatedAt),
      disconnectedAt: move(known.disconnectedAt),
      checkpointAt: move(known.checkpointAt),
      restartWindowAnchorAt: move(known.restartWindowAnchorAt ?? null),
      ...(known.firstTakeoffAt !== undefined && { firstTakeoffAt: known.firstTakeoffAt + byMs }),
    },
  });
};

/** What the clock showed when the monotonic one began. */
let zeroAt: Time = null;

/** To be called before a flight is judged by the time. */
export const followClock = (now = Date.now(), monotonicNow = performance.now()): void => {
  const changedMs = now - monotonicNow - (zeroAt ?? now - monotonicNow);
  zeroAt = now - monotonicNow;
  if (Math.abs(changedMs) >= SMALLEST_CHANGE_MS) moveMissionTimes(Math.round(changedMs));
};
