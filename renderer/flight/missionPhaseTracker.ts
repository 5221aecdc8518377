/**
 * Follows the player's own flight through all its phases. `judgeFlight` judges each sample, this file stores the verdict, and
 * `flightSession.ts` says what has to be done after each event.
 */
import {
  type FlightEvent,
  type FlightFailure,
  interruptFlight,
  judgeFlight,
  type TrackedFlight,
} from '../../rules/flight/flightJudge.ts';
import { isCompetitivePreDeparture } from '../../rules/flight/restrictionsDuringMission.ts';
import {
  checkpointFlightValidation,
  FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS,
} from '../../rules/flight/resumableFlightValidation.ts';
import { isValidStartupFlightTelemetry } from '../../rules/flight/telemetryChecks.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { FlightValidation } from '../../rules/records/missionProgress.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { mayEndCurrentFlight } from './currentFlightStage.ts';
import { logFlightFailure } from './flightFailureLog.ts';
import { useServerMaintenanceFreeze } from './freezeFlightOnServerShutdown.ts';
import { type CheatWarning, useUnsavedFlightState } from './unsavedFlightState.ts';

/** Whether the mission has to stay in its phase. */
const isHeld = (mission: ActiveMission, sample: ReceivedFlightData): boolean => {
  const { settlementPrep, canComplete } = useMissionStore.getState();
  const { isAircraftMismatch, checkRideFailed } = useUnsavedFlightState.getState();
  const isLostRide = mission.isCheckRide === true && (isAircraftMismatch || checkRideFailed);
  // After the server has priced the flight, the phase stays while the player can report the flight, and while the simulator is in
  // a menu or in slew mode.
  const isDecided = settlementPrep.ready && (canComplete || sample.isSlewActive || !isValidStartupFlightTelemetry(sample));
  return isLostRide || isDecided || isCompetitivePreDeparture(mission);
};

/** Stores the flight's record. It goes into the save every few seconds, and when the connection to the simulator is lost. */
const storeRecord = (record: FlightValidation): void => {
  const { updateFlightValidation } = useMissionStore.getState();
  const { lastValidatedAt, checkpointAt, disconnectedAt } = record;
  const isDue = (lastValidatedAt ?? 0) - (checkpointAt ?? 0) >= FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS;
  if (disconnectedAt !== null) updateFlightValidation(checkpointFlightValidation(record, disconnectedAt, 0), true);
  else updateFlightValidation(isDue ? checkpointFlightValidation(record, Date.now()) : record, isDue);
};

const storeFlight = (before: TrackedFlight, { phase, record, isRestored }: TrackedFlight): void => {
  const { finishStartupRestoreValidation, rollbackDepartureAttempt, setPhase } = useMissionStore.getState();
  if (isRestored !== before.isRestored) finishStartupRestoreValidation();
  if (record !== before.record) storeRecord(record);
  if (phase === before.phase) return;
  if (phase === 'AT_DEPARTURE') rollbackDepartureAttempt();
  else setPhase(phase, record);
};

const toWarning = ({ reason, limitNm }: FlightFailure, isRestored: boolean): CheatWarning => {
  if (reason === 'SLEW') return 'slew';
  // After a restart, nobody knows whether the player has cheated. The limit is 0 if the flight was interrupted for too long.
  return isRestored || limitNm === 0 ? 'unseen' : 'teleport';
};

const notYetSeen = { wasPaused: false, mustFlyAgain: false, wasOnGround: false, sinceStop: null };

/**
 * Returns the function that judges the newest sample. `reactions` holds what has to be done after each event, which can be repeated
 * with the next sample.
 */
export const createMissionPhaseTracker = (reactions: Readonly<Record<FlightEvent, (flight: TrackedFlight) => unknown>>) => {
  /** What isn't in the stores. */
  let memory: Omit<TrackedFlight, 'phase' | 'record' | 'isRestored'> = notYetSeen;

  return (): void => {
    const { activeMission: mission, landingDetection: landing, ...store } = useMissionStore.getState();
    const { flightData: sample, firstFlightReadyData: firstSample } = useSimConnectStore.getState();
    const { departure, arrival, hasFailed } = useUnsavedFlightState.getState();
    if (isSimulatorPaused()) memory = { ...memory, wasPaused: true };
    if (!mission || !departure || !arrival || hasFailed || isSimulatorPaused()) return;
    // After a crash, the simulator begins a new flight, whose positions say nothing about the flight that has crashed.
    if (landing.crashDetected || useServerMaintenanceFreeze.getState().isFrozen) return;

    const { phase, flightValidation: record, startupRestorePending: isRestored } = store;
    const flight = { ...memory, phase, record, isRestored };
    const now = Date.now();
    const hasLanded = !mayEndCurrentFlight('jump');
    const known = { flight, firstSample, mission, departure, arrival, landing, hasLanded, now };
    const judged = sample ? judgeFlight({ ...known, sample, isHeld: isHeld(mission, sample) }) : interruptFlight(flight, now);
    const { events = [], failure, ...next } = judged;
    memory = next;
    if (failure) {
      logFlightFailure(mission, flight, failure, next.record.totalFlownNm);
      if (isRestored && failure.reason !== 'SLEW') store.blockAiProgressForInvalidResume();
      useUnsavedFlightState.setState({ cheatWarning: toWarning(failure, isRestored), hasFailed: true });
    }
    storeFlight(flight, next);
    for (const event of events) reactions[event](next);
  };
};
