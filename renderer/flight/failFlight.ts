/** A flight that can't have been flown so ends here. The mission stays with the player until he gives it up. */
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import type { Position } from '../../rules/records/columns.ts';
import type { FlightFailureReason } from '../../rules/records/diagnosticEvents.ts';
import type { FlightValidation } from '../../rules/records/missionProgress.ts';
import { directFlightIdentity, recordDirectFlightDiagnostic } from '../state/flightDiagnostics.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { useFlightScreen } from './flightScreen.ts';
import { finishResume, isAtAirport, type TrackedFlight } from './trackedFlight.ts';

export type TrackingFailure = Extract<
  FlightFailureReason,
  'DISTANCE_INSUFFICIENT' | 'TELEPORT' | 'SLEW' | 'RESUME_ANCHOR_MISSING' | 'RESUME_NOT_GROUNDED' | 'OFFLINE_ARRIVAL_LANDING'
>;

export interface FailureDetails {
  readonly at: Position;
  /** The record up to the sample before. */
  readonly previous?: FlightValidation;
  readonly time?: number;
  readonly extra?: Readonly<Record<string, number | boolean>>;
}

export type Fail = (reason: TrackingFailure, details: FailureDetails) => void;

const recordFailure = (reason: TrackingFailure, { at, previous, time = Date.now(), extra }: FailureDetails): void => {
  const { activeMission, phase, flightValidation } = useMissionStore.getState();
  if (!activeMission) return;
  const { lastNormalPosition: from, lastValidatedAt: since = null } = previous ?? {};
  const movement = from && {
    previous_lat: from.lat,
    previous_lon: from.lon,
    movement_nm: haversineNm(from.lat, from.lon, at.lat, at.lon),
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

/** Whether the aircraft is back where the flight began, after a gap: the simulator has crashed, and the player begins again. */
const isBack = ({ isAfterGap }: TrackedFlight, reason: TrackingFailure, { at }: FailureDetails): boolean => {
  const { departure, arrival } = useFlightScreen.getState();
  // A round trip has begun where its way back ends.
  const beginnings = useMissionStore.getState().activeMission?.leg === 2 ? [departure, arrival] : [departure];
  return isAfterGap && reason === 'TELEPORT' && beginnings.some((airport) => airport !== null && isAtAirport(at, airport));
};

/**
 * Whether the player may fly the same way again instead of being called a cheat. Nobody wins by it: the flight only counts
 * from a take-off at the mission's departure. After a forgiven crash, the simulator may begin anywhere.
 */
const beginsAnew = (flight: TrackedFlight, reason: TrackingFailure, details: FailureDetails): boolean =>
  isBack(flight, reason, details) || (reason !== 'SLEW' && useMissionStore.getState().landingDetection.crashForgiven === true);

export const failFlight = (
  flight: TrackedFlight,
  reason: TrackingFailure,
  details: FailureDetails,
  onCheatDetected: (reason: 'slew' | 'teleport') => void,
): void => {
  const store = useMissionStore.getState();
  if (beginsAnew(flight, reason, details)) {
    finishResume(flight);
    store.rollbackDepartureAttempt();
    return;
  }
  flight.hasFailed = true;
  recordFailure(reason, details);
  console.warn(`[flight] ${reason}`, details);
  if (flight.awaitsResume && reason !== 'SLEW') {
    finishResume(flight);
    store.blockAiProgressForInvalidResume();
  }
  // Not even a restart takes the flight up again: it would have to begin anew.
  store.setPhase('IDLE');
  store.updateFlightValidation({ ...useMissionStore.getState().flightValidation, invalidated: true }, true);
  onCheatDetected(reason === 'SLEW' ? 'slew' : 'teleport');
};
