/**
 * Watches the connection to the simulator. If the simulator is disconnected for ten minutes during the flight, the mission fails,
 * unless it is a competitive contract.
 */

import { shouldFailForDisconnect } from '../../rules/flight/crashJudgement.ts';
import { isMissionTelemetryFresh } from '../../rules/flight/telemetryChecks.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { runOrLogError } from '../runOrLogError.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { directFlightIdentity, recordDirectFlightDiagnostic } from '../state/playerFlightDiagnostics.ts';
import { flightConnectionHealth, useFlightConnectionHealth } from '../state/serverAndSimulatorStatus.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { rendererTelemetryEvidence } from '../state/telemetryArrivalTimes.ts';
import { failCheckRide } from './aircraftCrashes.ts';
import { correctFlightTimes } from './computerClockChanges.ts';
import { currentFlightStage, mayEndCurrentFlight } from './currentFlightStage.ts';
import { giveUpGeneralMission } from './giveUpGeneralMission.ts';
import type { MissionFailure } from './missionFailure.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

const TICK_MS = 30_000;

/** Whether the flight no longer needs the simulator. */
export const isFlightOver = (): boolean => currentFlightStage() !== 'FLYING' && !mayEndCurrentFlight('noSimulator');

const recordHealth = (mission: ActiveMission, marker_reason: string): void => {
  const { phase, rewardTiming } = useMissionStore.getState();
  const { bridgeConnected, simConnected, flightData, pauseEx1, simState, simSessionActive } = useSimConnectStore.getState();
  const { lastConnAt } = rewardTiming;
  const now = Date.now();
  recordDirectFlightDiagnostic({
    event: 'CONNECTION_HEALTH_CHANGED',
    context: {
      ...directFlightIdentity(mission, phase),
      marker_reason,
      ...rendererTelemetryEvidence(flightData),
      bridge_connected: bridgeConnected,
      sim_connected: simConnected,
      telemetry_received_at: flightData?.receivedAt,
      last_conn_at: lastConnAt,
      observed_at: now,
      gap_ms: lastConnAt === null ? undefined : now - lastConnAt,
      pause_flags: pauseEx1,
      sim_state: simState,
      session_active: simSessionActive,
      renderer_observed_monotonic_ms: performance.now(),
    },
  });
};

const recordDisconnectFailure = (mission: ActiveMission): void => {
  const context = directFlightIdentity(mission, useMissionStore.getState().phase);
  recordDirectFlightDiagnostic({ event: 'DIRECT_FLIGHT_FAILED', reason: 'SIM_DISCONNECT', context });
};

const failNormalMission = async (failure: MissionFailure, onMissionFailed: (failure: MissionFailure) => void): Promise<void> => {
  const { mission } = failure;
  const isEnding =
    useMissionStore.getState().landingDetection.crashDetected || useUnsavedFlightState.getState().openWish !== null;
  if (isEnding) return;
  await giveUpGeneralMission(mission, () => {
    recordDisconnectFailure(mission);
    useUnsavedFlightState.setState({ landedAt: null });
    useMissionStore.getState().setCanComplete(false);
    onMissionFailed(failure);
  });
};

export const createConnectionWatch = (onMissionFailed: (failure: MissionFailure) => void) => {
  let seen = '';
  let timer: ReturnType<typeof setInterval> | undefined;
  const setSince = (disconnectSinceMs: number | null) => useUnsavedFlightState.setState({ disconnectSinceMs });

  const tick = (): void => {
    const { activeMission: mission, phase, changeProgress, saveProgressSnapshot } = useMissionStore.getState();
    const link = useSimConnectStore.getState();
    if (!mission || phase === 'IDLE' || isFlightOver() || link.simConnected === null) {
      setSince(null);
      return;
    }
    correctFlightTimes();
    const { rewardTiming } = useMissionStore.getState();
    const now = Date.now();
    const status = flightConnectionHealth(link, now);
    if (useFlightConnectionHealth.getState().status !== status) {
      useFlightConnectionHealth.setState({ status });
      recordHealth(mission, status);
    }
    if (isSimulatorPaused(link) || (link.simConnected && isMissionTelemetryFresh(link.flightData, now))) {
      changeProgress('rewardTiming', { lastConnAt: now });
      setSince(null);
      void saveProgressSnapshot();
      return;
    }
    if (phase === 'AT_DEPARTURE') {
      // Nothing can fail yet. But a check ride earns miles for its time, to which a night without the simulator doesn't belong.
      changeProgress('rewardTiming', { depGreenAt: null });
      return;
    }
    if (rewardTiming.lastConnAt === null) return;
    // A competitive contract doesn't fail, but the player is warned: a take-off or landing that the game doesn't see won't count.
    setSince(rewardTiming.lastConnAt);
    if (!mayEndCurrentFlight('noSimulator') || !shouldFailForDisconnect(rewardTiming.lastConnAt, now)) return;
    recordHealth(mission, 'FAIL_THRESHOLD');
    const failure = { mission, evidence: { cause: 'SIM_DISCONNECT' } } as const;
    if (!mission.isCheckRide) void runOrLogError('[simulator disconnect]', () => failNormalMission(failure, onMissionFailed));
    else if (!useUnsavedFlightState.getState().checkRideFailed) {
      recordDisconnectFailure(mission);
      failCheckRide(failure, onMissionFailed);
    }
  };

  return {
    /** Looks at the connection whenever it or the flight's phase has changed, and from then on every half minute. */
    follow: (): void => {
      const now = [
        useMissionStore.getState().phase,
        flightConnectionHealth(useSimConnectStore.getState()),
        isFlightOver(),
      ].join();
      if (now === seen) return;
      seen = now;
      clearInterval(timer);
      timer = setInterval(tick, TICK_MS);
      tick();
    },
    end: (): void => clearInterval(timer),
  };
};
