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
  const counter = { missionId: '', started: false, seconds: 0, countedAt: 0, sampleAt: null as number | null };

  const countUntil = (now: number): void => {
    counter.seconds += Math.max(0, now - counter.countedAt) / 1000;
    counter.countedAt = now;
  };
  const leaveOut = (): void => {
    counter.countedAt = performance.now();
    counter.sampleAt = null;
  };

  let pausedAt: number | null = null;
  /** Moves the flight's times by the length of a pause, so that the pause doesn't make the player late. */
  const followPause = (): void => {
    if (isSimulatorPaused() === (pausedAt !== null)) return;
    const pausedMs = performance.now() - (pausedAt ?? performance.now());
    pausedAt = isSimulatorPaused() ? performance.now() : null;
    leaveOut();
    if (pausedMs === 0) return;
    moveFlightStart(pausedMs);
    void useMissionStore.getState().saveProgressSnapshot();
  };

  /**
   * Adds the time since the last sample to the flight time, if the simulator was running. To be called whenever a sample arrives,
   * and when the simulator pauses or goes on.
   */
  const count = (): void => {
    followPause();
    const { activeMission, missionGForce, markMissionElapsedStarted } = useMissionStore.getState();
    const { flightData: sample } = useSimConnectStore.getState();
    if (!activeMission || !sample) return;
    if (counter.missionId !== activeMission.id) {
      const { elapsedStarted: started, elapsedSeconds: seconds } = missionGForce;
      Object.assign(counter, { missionId: activeMission.id, started, seconds });
      leaveOut();
    }
    if (!isRunning()) {
      leaveOut();
      return;
    }
    const { receivedMonotonicAt: at, groundSpeed } = sample;
    if (at === counter.sampleAt) return;
    const now = performance.now();
    if (counter.started) {
      const step = counter.sampleAt === null ? Number.NaN : at - counter.sampleAt;
      if (step >= 0 && step <= MISSION_TELEMETRY_FRESH_MS) countUntil(now);
    } else if (groundSpeed > 0) {
      counter.started = true;
      counter.seconds = 0;
      markMissionElapsedStarted();
    }
    counter.countedAt = now;
    counter.sampleAt = at;
  };

  /** Returns the flight time in whole seconds, or null before the aircraft has moved. */
  const getMissionElapsedSeconds = (): number | null => {
    count();
    if (!counter.started) return null;
    if (isRunning()) countUntil(performance.now());
    else leaveOut();
    return Math.floor(counter.seconds);
  };

  return { count, getMissionElapsedSeconds };
};
