/**
 * Counts the seconds of the flight during which the simulator was running and connected, and those for which the player gets
 * experience. A change of the computer's clock has no effect on them.
 */
import { positionOfSample } from '../../rules/flight/resumableFlightValidation.ts';
import { isAtAirport } from '../../rules/flight/rulesByMissionPhase.ts';
import {
  isMissionTelemetryFresh,
  isValidStartupFlightTelemetry,
  MISSION_TELEMETRY_FRESH_MS,
} from '../../rules/flight/telemetryChecks.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { moveFlightStart } from './computerClockChanges.ts';
import { useServerMaintenanceFreeze } from './freezeFlightOnServerShutdown.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

const isRunning = (): boolean => {
  const { flightData } = useSimConnectStore.getState();
  return !isSimulatorPaused() && isMissionTelemetryFresh(flightData, Date.now());
};

/** Counts the flight time for which the player gets experience. */
export const countExperience = (): void => {
  const { activeMission, phase, landingDetection, startupRestorePending, countXpTime } = useMissionStore.getState();
  const { flightData: sample } = useSimConnectStore.getState();
  const { departure, hasFailed } = useUnsavedFlightState.getState();
  if (!activeMission || activeMission.isCheckRide) return;
  const isOver = hasFailed || landingDetection.crashDetected || useServerMaintenanceFreeze.getState().isFrozen;
  const counts =
    sample !== null &&
    isRunning() &&
    isValidStartupFlightTelemetry(sample) &&
    !(isOver || startupRestorePending || sample.isSlewActive) &&
    phase !== 'IDLE' &&
    phase !== 'COMPLETED';
  // The time begins when the aircraft leaves its stand, or in flight if the game hasn't seen that.
  const mayStart =
    counts &&
    departure !== null &&
    sample.groundSpeed > 3 &&
    (phase !== 'AT_DEPARTURE' || isAtAirport(positionOfSample(sample), departure));
  countXpTime(counts, mayStart);
};

export const createFlightTimeCounter = () => {
  const { elapsedStarted, elapsedSeconds } = useMissionStore.getState().missionGForce;
  let hasStarted = elapsedStarted;
  let seconds = elapsedSeconds;
  /** Until when `seconds` has been counted. This time and the next two are times of the page's monotonic clock. */
  let countedAt = performance.now();
  let sampleAt: number | null = null;
  let pausedAt: number | null = null;

  const countUntil = (now: number): void => {
    seconds += Math.max(0, now - countedAt) / 1000;
    countedAt = now;
  };
  const leaveOut = (): void => {
    countedAt = performance.now();
    sampleAt = null;
  };

  /** Moves the flight's times by the length of a pause, so that the pause doesn't make the player late. */
  const followPause = (): void => {
    const isPaused = isSimulatorPaused();
    if (isPaused === (pausedAt !== null)) return;
    leaveOut();
    if (pausedAt !== null) {
      moveFlightStart(performance.now() - pausedAt);
      void useMissionStore.getState().saveProgressSnapshot();
    }
    pausedAt = isPaused ? performance.now() : null;
  };

  /**
   * Adds the time since the last sample to the flight time, if the simulator was running. To be called whenever a sample arrives,
   * and when the simulator pauses or goes on.
   */
  const count = (): void => {
    followPause();
    const { activeMission, markMissionElapsedStarted } = useMissionStore.getState();
    const { flightData: sample } = useSimConnectStore.getState();
    if (!activeMission || !sample) return;
    if (!isRunning()) {
      leaveOut();
      return;
    }
    const { receivedMonotonicAt: at, groundSpeed } = sample;
    if (at === sampleAt) return;
    const now = performance.now();
    if (hasStarted) {
      const step = sampleAt === null ? Number.NaN : at - sampleAt;
      if (step >= 0 && step <= MISSION_TELEMETRY_FRESH_MS) countUntil(now);
    } else if (groundSpeed > 0) {
      hasStarted = true;
      seconds = 0;
      markMissionElapsedStarted();
    }
    countedAt = now;
    sampleAt = at;
  };

  /** Returns the flight time in whole seconds, or null before the aircraft has moved. */
  const getMissionElapsedSeconds = (): number | null => {
    count();
    if (!hasStarted) return null;
    if (isRunning()) countUntil(performance.now());
    else leaveOut();
    return Math.floor(seconds);
  };

  return { count, getMissionElapsedSeconds };
};
