/**
 * Counts the seconds of the flight during which the simulator was running and connected. A change of the computer's clock has no
 * effect on them.
 */
import { isMissionTelemetryFresh, MISSION_TELEMETRY_FRESH_MS } from '../../rules/flight/telemetryChecks.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { moveFlightStart } from './computerClockChanges.ts';

const isRunning = (): boolean => {
  const { flightData } = useSimConnectStore.getState();
  return !isSimulatorPaused() && isMissionTelemetryFresh(flightData, Date.now());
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

  /**
   * Adds the time since the last sample to the flight time, if the simulator was running. To be called whenever a sample arrives.
   */
  const count = (): void => {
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
    if (!counter.started) return null;
    if (isRunning()) countUntil(performance.now());
    else leaveOut();
    return Math.floor(counter.seconds);
  };

  let paused: { readonly missionId: string; readonly since: number } | null = null;
  /**
   * Moves the flight's times by the length of a pause, so that the pause doesn't make the player late. To be called when the
   * simulator pauses or goes on, and when the mission changes.
   */
  const followPause = (): void => {
    leaveOut();
    const missionId = useMissionStore.getState().activeMission?.id;
    const before = paused?.missionId === missionId ? paused : null;
    paused = missionId && isSimulatorPaused() ? (before ?? { missionId, since: performance.now() }) : null;
    if (isSimulatorPaused() || !before) return;
    const pausedMs = Math.max(0, performance.now() - before.since);
    if (pausedMs === 0) return;
    moveFlightStart(pausedMs);
    void useMissionStore.getState().saveProgressSnapshot();
  };
  return { count, followPause, getMissionElapsedSeconds };
};
