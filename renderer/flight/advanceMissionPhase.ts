/** Moves the mission from one phase to the next, and calls the callbacks that belong to each phase. */

import { distanceNm, haversineNm } from '../../rules/flight/greatCircle.ts';
import {
  isArrivalCompletionGroundContact,
  isArrivalPrepareGroundContact,
  isLandingMusicGroundContact,
  isStoppedOnGroundTelemetry,
  isTakeoffTelemetry,
} from '../../rules/flight/groundContact.ts';
import {
  evaluateFlightValidationSample,
  getStopoverRadiusNm,
  positionOfSample,
  requiredFlightDistanceNm,
  startFlightValidationCheckpoint,
  toPositionAndSpeed,
} from '../../rules/flight/resumableFlightValidation.ts';
import { APPROACH_RADIUS_NM, isOnFirstLeg, validatesFlightMovement } from '../../rules/flight/rulesByMissionPhase.ts';
import {
  isMissionTelemetryFresh,
  isValidStartupFlightTelemetry,
  MISSION_TELEMETRY_FRESH_MS,
} from '../../rules/flight/telemetryChecks.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { FlightValidation } from '../../rules/records/missionProgress.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { mayEndCurrentFlight } from './currentFlightStage.ts';
import type { FailureDetails, ReasonToFailFlight } from './failFlight.ts';
import { addBoundaryRadiusToAirport, isAtAirport, type TrackedFlight } from './trackedFlight.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

/**
 * The callbacks of `advanceMissionPhase`. While the aircraft is on the ground at the destination, the callbacks from `onPrepare`
 * down to `onComplete` can be called again whenever a sample arrives.
 */
export interface PhaseCallbacks {
  readonly fail: (reason: ReasonToFailFlight, details: FailureDetails) => void;
  /** Called when the aircraft stands at the departure airport. Returns whether the mission can begin. */
  readonly onDepartureReady: () => Promise<boolean>;
  readonly onPrepare: (rollout: ReceivedFlightData) => void;
  readonly onLandingMusic: () => void;
  readonly onLanding: () => void;
  /** Called when a leg has ended at its destination. `isFinalArrival` is false after the first leg of a round trip. */
  readonly onValidatedArrivalGroundContact: (isFinalArrival: boolean) => void;
  readonly onComplete: () => void;
  readonly onStartLeg2: (entering: FlightValidation) => void;
}

/** `blockCompletion` keeps the mission from being completed. `freezeProgress` keeps the mission's phase from changing at all. */
export interface MissionProgressRestrictions {
  readonly blockCompletion: boolean;
  readonly freezeProgress: boolean;
}

interface Step {
  readonly flight: TrackedFlight;
  readonly mission: ActiveMission;
  readonly sample: ReceivedFlightData;
  readonly departure: Airport;
  readonly arrival: Airport;
  readonly blockCompletion: boolean;
  readonly calls: PhaseCallbacks;
}

const distanceTo = ({ latitude, longitude }: ReceivedFlightData, { lat, lon }: Airport): number =>
  haversineNm(latitude, longitude, lat, lon);

const isStoppedAt = (sample: ReceivedFlightData, airport: Airport): boolean =>
  isAtAirport(positionOfSample(sample), airport) && isStoppedOnGroundTelemetry(sample.onGround, sample.groundSpeed);

const askToDepart = async ({ flight, mission, departure, calls }: Step): Promise<void> => {
  flight.isAskingToDepart = true;
  const mayDepart = await calls.onDepartureReady().catch(() => false);
  flight.isAskingToDepart = false;
  // The state is read again, because it can have changed while the page waited for the server.
  const { activeMission, phase, setPhase } = useMissionStore.getState();
  const { flightData } = useSimConnectStore.getState();
  const isSame =
    activeMission?.id === mission.id &&
    activeMission.token === mission.token &&
    activeMission.selectedAircraftId === mission.selectedAircraftId;
  const isReady = flightData && isMissionTelemetryFresh(flightData, Date.now()) && isStoppedAt(flightData, departure);
  if (mayDepart && isSame && phase === 'IDLE' && !isSimulatorPaused() && isReady) setPhase('AT_DEPARTURE');
};

const takeOff = ({ flight, sample, departure }: Step): void => {
  const { flightValidation, setPhase } = useMissionStore.getState();
  const now = Date.now();
  const taken = { ...toPositionAndSpeed(sample), at: now };
  const atDeparture = startFlightValidationCheckpoint({ position: departure, at: now });
  const isAwayFromDeparture = evaluateFlightValidationSample({ ...taken, state: atDeparture }).teleport;
  if (isAwayFromDeparture !== useUnsavedFlightState.getState().isAwayFromDeparture)
    useUnsavedFlightState.setState({ isAwayFromDeparture });
  const takesOff =
    isTakeoffTelemetry(sample.groundSpeed, sample.onGround) && !sample.isSlewActive && isValidStartupFlightTelemetry(sample);
  if (isAwayFromDeparture || !takesOff) return;
  const firstTakeoffAt = flightValidation.firstTakeoffAt ?? sample.backend_received_at ?? sample.receivedAt;
  flight.isAfterGap = false;
  flight.hasSeenFlight = true;
  flight.awaitsResume = false;
  flight.wasOnGround = false;
  flight.savedAt = now;
  setPhase('IN_FLIGHT', { ...startFlightValidationCheckpoint(taken), firstTakeoffAt });
};

const cruise = ({ sample, departure, arrival }: Step): void => {
  const { setPhase, rollbackDepartureAttempt } = useMissionStore.getState();
  if (distanceTo(sample, arrival) <= APPROACH_RADIUS_NM) setPhase('APPROACHING_ARRIVAL');
  else if (isStoppedAt(sample, departure)) rollbackDepartureAttempt();
};

const arrive = ({ mission, sample, departure, arrival, blockCompletion, calls }: Step): void => {
  const { flightValidation, phase, setPhase } = useMissionStore.getState();
  const { onGround, groundSpeed } = sample;
  const contact = { atArrivalClose: isAtAirport(positionOfSample(sample), arrival), onGround, groundSpeed };
  if (!contact.atArrivalClose || !onGround) return;
  const isFirstLeg = isOnFirstLeg(mission);
  const requiredNm = requiredFlightDistanceNm({
    departure: addBoundaryRadiusToAirport(departure),
    arrival: addBoundaryRadiusToAirport(arrival),
    currentPosition: positionOfSample(sample),
    takeoffPosition: flightValidation.takeoffPosition,
  });
  // If the landing already counts, the flown distance isn't checked again, because the player is allowed to move the aircraft
  // after the landing.
  const hasFlownEnough = !mayEndCurrentFlight('jump') || flightValidation.totalFlownNm >= requiredNm;
  const isEarnedHere = !mission.isCheckRide && !blockCompletion && !isFirstLeg;

  if (hasFlownEnough && isEarnedHere && isArrivalPrepareGroundContact(contact)) calls.onPrepare(sample);
  if (hasFlownEnough && isLandingMusicGroundContact(contact)) calls.onLandingMusic();
  if (!isArrivalCompletionGroundContact({ ...contact, phase })) return;
  // If the game first saw the aircraft in the air, it hasn't counted the distance flown before. That isn't cheating, but the
  // player has to fly the missing distance.
  const wasSeenLate = mission.leg !== 2 && !isAtAirport(flightValidation.takeoffPosition, departure);
  if (!hasFlownEnough && wasSeenLate) return;
  if (!hasFlownEnough) {
    const direct_distance_nm = distanceNm(departure, arrival);
    const remaining_to_arr_nm = distanceTo(sample, arrival);
    const extra = { direct_distance_nm, required_flown_nm: requiredNm, remaining_to_arr_nm };
    calls.fail('DISTANCE_INSUFFICIENT', { at: positionOfSample(sample), extra });
    return;
  }
  calls.onLanding();
  calls.onValidatedArrivalGroundContact(!isFirstLeg);
  if (isFirstLeg) setPhase('INTER_STOP');
  else if (!blockCompletion) calls.onComplete();
};

/**
 * Begins the way back of a round trip when the aircraft is far enough from the airport where the first leg ended. The distance
 * flown since the landing there counts for the way back, but not a distance over which the player moved the aircraft without
 * flying.
 */
const leaveStop = ({ flight, sample, departure, arrival, calls }: Step): void => {
  const next = toPositionAndSpeed(sample);
  const known = flight.sinceStop ?? startFlightValidationCheckpoint(next);
  const isAfterGap = next.at - (known.lastValidatedAt ?? next.at) > MISSION_TELEMETRY_FRESH_MS;
  const step = evaluateFlightValidationSample({ state: known, ...next, discontinuity: isAfterGap, liveRecovery: true });
  flight.sinceStop = step.teleport ? { ...startFlightValidationCheckpoint(next), totalFlownNm: known.totalFlownNm } : step.state;
  const legNm = distanceNm(departure, arrival);
  const fromStopNm = distanceTo(sample, arrival);
  if (sample.onGround || flight.hasLeftStop || fromStopNm <= getStopoverRadiusNm(legNm)) return;
  flight.hasLeftStop = true;
  const totalFlownNm = Math.min(fromStopNm, flight.sinceStop.totalFlownNm);
  calls.onStartLeg2({ ...startFlightValidationCheckpoint(next), totalFlownNm });
};

/**
 * Whether to skip this sample. After the server has priced the flight, samples are skipped while the player can report the flight
 * to the server, and while the simulator is in a menu or in slew mode.
 */
const isDecided = (sample: ReceivedFlightData): boolean => {
  const { settlementPrep, canComplete } = useMissionStore.getState();
  return settlementPrep.ready && (canComplete || sample.isSlewActive || !isValidStartupFlightTelemetry(sample));
};

/** To be called whenever a sample arrives, after `detectJumpsAndAddDistance`. */
export const advanceMissionPhase = (
  flight: TrackedFlight,
  { blockCompletion, freezeProgress }: MissionProgressRestrictions,
  calls: PhaseCallbacks,
): void => {
  const { activeMission: mission, phase, landingDetection } = useMissionStore.getState();
  const { flightData: sample } = useSimConnectStore.getState();
  const { departure, arrival } = useUnsavedFlightState.getState();
  if (!mission || !sample || landingDetection.crashDetected || isDecided(sample) || flight.hasFailed) return;
  if (isSimulatorPaused() || !isMissionTelemetryFresh(sample, Date.now()) || sample.simStateAtReceipt === 0) return;
  if (flight.wasPaused && !validatesFlightMovement(phase)) {
    flight.wasPaused = false;
    flight.skippedSample = sample;
  }
  if (flight.wasPaused || sample === flight.skippedSample) return;
  if (flight.mustFlyAgain && sample.onGround) {
    const { landedAt } = useUnsavedFlightState.getState();
    // `landedAt` makes the screen say that the player has to land again, because the game hasn't seen this landing.
    if (landedAt === null && arrival && isStoppedAt(sample, arrival)) useUnsavedFlightState.setState({ landedAt: Date.now() });
    return;
  }
  flight.mustFlyAgain = false;
  if (freezeProgress || !departure || !arrival || flight.awaitsResume) return;

  const step = { flight, mission, sample, departure, arrival, blockCompletion, calls };
  if (!validatesFlightMovement(phase)) flight.nearestNm = Number.POSITIVE_INFINITY;
  if (phase !== 'INTER_STOP') {
    flight.hasLeftStop = false;
    flight.sinceStop = null;
  }
  if (phase === 'IDLE' && isStoppedAt(sample, departure) && !flight.isAskingToDepart) void askToDepart(step);
  if (phase === 'AT_DEPARTURE') takeOff(step);
  if (phase === 'IN_FLIGHT') cruise(step);
  if (phase === 'APPROACHING_ARRIVAL') arrive(step);
  if (phase === 'INTER_STOP') leaveStop(step);
};
