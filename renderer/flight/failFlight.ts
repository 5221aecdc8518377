/** Ends a flight because the aircraft's movements were impossible. The player keeps the mission until they give it up. */
import { distanceNm } from '../../rules/flight/greatCircle.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import type { FlightFailureReason } from '../../rules/records/diagnosticEvents.ts';
import type { FlightValidation } from '../../rules/records/missionProgress.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { directFlightIdentity, recordDirectFlightDiagnostic } from '../state/playerFlightDiagnostics.ts';
import { finishCheckAfterRestart, isAtAirport, type TrackedFlight } from './trackedFlight.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

export type ReasonToFailFlight = Extract<
  FlightFailureReason,
  'DISTANCE_INSUFFICIENT' | 'TELEPORT' | 'SLEW' | 'RESUME_ANCHOR_MISSING' | 'RESUME_NOT_GROUNDED' | 'OFFLINE_ARRIVAL_LANDING'
>;

export interface FailureDetails {
  readonly at: Position;
  /** The flight's record from before the sample that shows the impossible movement. */
  readonly previous?: FlightValidation;
  readonly time?: number;
  readonly extra?: Readonly<Record<string, number | boolean>>;
}

export type OnFlightFailure = (reason: ReasonToFailFlight, details: FailureDetails) => void;

const recordFailure = (reason: ReasonToFailFlight, { at, previous, time = Date.now(), extra }: FailureDetails): void => {
  const { activeMission, phase, flightValidation } = useMissionStore.getState();
  if (!activeMission) return;
  const { lastNormalPosition: from, lastValidatedAt: since = null } = previous ?? {};
  const movement = from && {
    previous_lat: from.lat,
    previous_lon: from.lon,
    movement_nm: distanceNm(from, at),
    ...(since !== null && { elapsed_sample_ms: Math.max(0, time - since) }),
  };
  recordDirectFlightDiagnostic({
    event: 'DIRECT_FLIGHT_FAILED',
    reason,
    context: {
      ...directFlightIdentity(activeMission, phase),
      current_lat: at.lat,
      current_lon: at.lon,
      ...movement,
      accumulated_flown_nm: flightValidation.totalFlownNm,
      ...extra,
    },
  });
};

/**
 * Whether the aircraft is back where the flight began. If so, the simulator has probably crashed, and the player begins the
 * flight again.
 */
const isBack = ({ isAfterGap }: TrackedFlight, reason: ReasonToFailFlight, { at }: FailureDetails): boolean => {
  const { departure, arrival } = useUnsavedFlightState.getState();
  // On the way back (leg 2), `arrival` is the airport where the round trip began.
  const beginnings = useMissionStore.getState().activeMission?.leg === 2 ? [departure, arrival] : [departure];
  return isAfterGap && reason === 'TELEPORT' && beginnings.some((airport) => airport !== null && isAtAirport(at, airport));
};

/**
 * Whether the player is beginning the flight again. This isn't cheating, because a flight only counts from a take-off at the
 * departure airport. After a crash that was forgiven, the simulator can put the aircraft anywhere.
 */
const beginsAnew = (flight: TrackedFlight, reason: ReasonToFailFlight, details: FailureDetails): boolean =>
  isBack(flight, reason, details) || (reason !== 'SLEW' && useMissionStore.getState().landingDetection.crashForgiven === true);

export const failFlight = (
  flight: TrackedFlight,
  reason: ReasonToFailFlight,
  details: FailureDetails,
  onCheatDetected: (reason: 'slew' | 'teleport') => void,
): void => {
  const store = useMissionStore.getState();
  if (beginsAnew(flight, reason, details)) {
    finishCheckAfterRestart(flight);
    store.rollbackDepartureAttempt();
    return;
  }
  flight.hasFailed = true;
  recordFailure(reason, details);
  console.warn(`[flight] ${reason}`, details);
  if (flight.awaitsResume && reason !== 'SLEW') {
    finishCheckAfterRestart(flight);
    store.blockAiProgressForInvalidResume();
  }
  // Without this phase and `invalidated`, a restart of the program would resume the flight.
  store.setPhase('IDLE');
  store.updateFlightValidation({ ...useMissionStore.getState().flightValidation, invalidated: true }, true);
  onCheatDetected(reason === 'SLEW' ? 'slew' : 'teleport');
};
