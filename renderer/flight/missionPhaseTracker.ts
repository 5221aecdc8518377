/** Follows the player's own flight through all its phases, whichever screen is open. */
import { positionOfSample } from '../../rules/flight/resumableFlightValidation.ts';
import { isMissionTelemetryFresh, isValidStartupFlightTelemetry } from '../../rules/flight/telemetryChecks.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { advanceMissionPhase, type MissionProgressRestrictions, type PhaseCallbacks } from './advanceMissionPhase.ts';
import { detectJumpsAndAddDistance } from './detectJumpsAndAddDistance.ts';
import { failFlight, type OnFlightFailure } from './failFlight.ts';
import { useServerMaintenanceFreeze } from './freezeFlightOnServerShutdown.ts';
import type { StoreChangeReaction } from './rerunOnStoreChanges.ts';
import { createTrackedFlight, isAtAirport, type TrackedFlight } from './trackedFlight.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

type TrackerCalls = Omit<PhaseCallbacks, 'fail'> & {
  /** Called when the flight has failed because the aircraft's movements were impossible. */
  readonly onCheatDetected: (reason: 'slew' | 'teleport') => void;
};

/** Counts the flight time for which the player gets experience. */
const countExperience = (flight: TrackedFlight, isFrozen: boolean): void => {
  const { activeMission, phase, countXpTime } = useMissionStore.getState();
  const { flightData: sample } = useSimConnectStore.getState();
  if (!activeMission || activeMission.isCheckRide) return;
  const counts =
    sample !== null &&
    isMissionTelemetryFresh(sample, Date.now()) &&
    isValidStartupFlightTelemetry(sample) &&
    !(isSimulatorPaused() || isFrozen || flight.hasFailed || flight.awaitsResume || sample.isSlewActive) &&
    phase !== 'IDLE' &&
    phase !== 'COMPLETED';
  const { departure } = useUnsavedFlightState.getState();
  const mayStart =
    counts &&
    phase === 'AT_DEPARTURE' &&
    departure !== null &&
    sample.groundSpeed > 3 &&
    isAtAirport(positionOfSample(sample), departure);
  countXpTime(counts, mayStart);
};

/** The reactions that follow the flight, in the order in which they have to run. */
export const createMissionPhaseTracker = (
  restrictions: () => MissionProgressRestrictions,
  calls: TrackerCalls,
): readonly StoreChangeReaction[] => {
  let flight = createTrackedFlight();
  const fail: OnFlightFailure = (reason, details) => failFlight(flight, reason, details, calls.onCheatDetected);
  const watch = () => {
    const { activeMission, phase } = useMissionStore.getState();
    const { flightData, firstFlightReadyData, simConnected, simSessionActive, pauseEx1, simState } =
      useSimConnectStore.getState();
    const { departure, arrival } = useUnsavedFlightState.getState();
    const { isFrozen } = useServerMaintenanceFreeze.getState();
    const link = [flightData, firstFlightReadyData, simConnected, simSessionActive, pauseEx1, simState];
    return [...link, activeMission, phase, departure, arrival, isFrozen];
  };
  const currentRestrictions = (): MissionProgressRestrictions => {
    const { blockCompletion, freezeProgress } = restrictions();
    return { blockCompletion, freezeProgress: freezeProgress || useServerMaintenanceFreeze.getState().isFrozen };
  };
  return [
    {
      watch: () => [useMissionStore.getState().activeMission?.id],
      run: () => {
        flight = createTrackedFlight();
        const { startupRestorePending, finishStartupRestoreValidation } = useMissionStore.getState();
        if (startupRestorePending && !flight.awaitsResume) finishStartupRestoreValidation();
        if (flight.hasFailed) calls.onCheatDetected('teleport');
      },
    },
    {
      watch: () => [isSimulatorPaused()],
      run: () => {
        flight.wasPaused ||= isSimulatorPaused();
      },
    },
    {
      watch,
      run: () => {
        if (!useServerMaintenanceFreeze.getState().isFrozen) detectJumpsAndAddDistance(flight, fail);
      },
    },
    {
      watch: () => [...watch(), ...Object.values(currentRestrictions())],
      run: () => {
        const now = currentRestrictions();
        countExperience(flight, now.freezeProgress);
        advanceMissionPhase(flight, now, { ...calls, fail });
      },
    },
  ];
};
