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
  /** How far the aircraft can have flown since `previous`, in nautical miles. Only given if it has moved further. */
  readonly limitNm?: number;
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

const nm = (distance: unknown): string => `${Number(distance).toFixed(1)} NM`;

/** Returns the text for the console, or undefined for a reason that only the diagnostic log gets. */
const explainFailure = (reason: ReasonToFailFlight, { limitNm, extra }: FailureDetails): string | undefined => {
  const { totalFlownNm } = useMissionStore.getState().flightValidation;
  const texts: Partial<Record<ReasonToFailFlight, string>> = {
    DISTANCE_INSUFFICIENT: `Insufficient flight distance — flown ${nm(totalFlownNm)}, required ${nm(extra?.required_flown_nm)}`,
    TELEPORT: `Teleport detected — movement exceeded ${nm(limitNm)}`,
    RESUME_ANCHOR_MISSING: 'Invalid resume — persisted movement anchor is missing',
    OFFLINE_ARRIVAL_LANDING: 'Invalid resume — arrival landing completed while app was offline',
  };
  return texts[reason];
};

/**
 * Decides whether the player may go on after a jump that follows a gap in the telemetry. Simulators crash, and are started again
 * from an earlier state of the flight. This isn't cheating if the aircraft has already flown as near to its destination, because
 * the rest of the way still has to be flown.
 */
const forgiveJump = (flight: TrackedFlight, { at, previous, limitNm }: FailureDetails): 'BEGINS_AGAIN' | 'FLIES_ON' | null => {
  const { departure, arrival } = useUnsavedFlightState.getState();
  const from = previous?.lastNormalPosition ?? null;
  // Within the destination airport, the aircraft can be anywhere, because a landing counts only if the game sees it.
  const staysAtArrival = arrival !== null && isAtAirport(from, arrival) && isAtAirport(at, arrival);
  // On the way back (leg 2), `arrival` is the airport where the round trip began.
  const hasTwoBeginnings = useMissionStore.getState().activeMission?.leg === 2 && !staysAtArrival;
  const beginnings = hasTwoBeginnings ? [departure, arrival] : [departure];
  if (beginnings.some((airport) => airport !== null && isAtAirport(at, airport))) return 'BEGINS_AGAIN';
  // Without a limit, the flight was interrupted for too long.
  if (!limitNm || !arrival || !from) return null;
  flight.nearestNm = Math.min(flight.nearestNm, distanceNm(from, arrival));
  return staysAtArrival || distanceNm(at, arrival) >= flight.nearestNm ? 'FLIES_ON' : null;
};

export const failFlight = (
  flight: TrackedFlight,
  reason: ReasonToFailFlight,
  details: FailureDetails,
  onCheatDetected: (reason: 'slew' | 'teleport') => void,
): void => {
  const store = useMissionStore.getState();
  // After a crash that was forgiven, the simulator can put the aircraft anywhere.
  const isCrashForgiven = store.landingDetection.crashForgiven === true && reason !== 'SLEW';
  const forgiven = flight.isAfterGap && reason === 'TELEPORT' ? forgiveJump(flight, details) : null;
  if (isCrashForgiven || forgiven === 'BEGINS_AGAIN') {
    finishCheckAfterRestart(flight);
    store.rollbackDepartureAttempt();
    return;
  }
  if (forgiven === 'FLIES_ON') {
    finishCheckAfterRestart(flight);
    // As after a pause, the flight goes on from the aircraft's new position, and the jump there doesn't count as flown.
    flight.wasPaused = true;
    return;
  }
  flight.hasFailed = true;
  recordFailure(reason, details);
  const explanation = explainFailure(reason, details);
  if (explanation) console.warn(`[MissionTracker] ${explanation}`);
  if (flight.awaitsResume && reason !== 'SLEW') {
    finishCheckAfterRestart(flight);
    store.blockAiProgressForInvalidResume();
  }
  // Without this phase and `invalidated`, a restart of the program would resume the flight.
  store.setPhase('IDLE');
  store.updateFlightValidation({ ...useMissionStore.getState().flightValidation, invalidated: true }, true);
  onCheatDetected(reason === 'SLEW' ? 'slew' : 'teleport');
};
