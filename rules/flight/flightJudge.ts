/**
 * Judges the player's flight, sample by sample: first whether the aircraft can have flown to its new position, and then whether
 * the mission enters its next phase. `judgeFlight` at the end takes the flight as it was, and returns it as it is now.
 */
import type { Airport } from '../records/airports.ts';
import type { ActiveMission, MissionPhase } from '../records/mission.ts';
import type { FlightValidation, LandingDetection } from '../records/missionProgress.ts';
import type { ReceivedFlightData } from '../records/simulatorMessages.ts';
import { distanceNm } from './greatCircle.ts';
import {
  isArrivalCompletionGroundContact,
  isArrivalPrepareGroundContact,
  isLandingMusicGroundContact,
  isStoppedOnGroundTelemetry,
  isTakeoffTelemetry,
} from './groundContact.ts';
import {
  evaluateFlightValidationSample,
  FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS,
  getStopoverRadiusNm,
  MAX_FLIGHT_RECONNECT_MS,
  markFlightValidationDisconnected,
  positionOfSample,
  requiredFlightDistanceNm,
  startFlightValidationCheckpoint,
  toBaselineForNextSample,
  toPositionAndSpeed,
} from './resumableFlightValidation.ts';
import {
  APPROACH_RADIUS_NM,
  addBoundaryRadiusToAirport,
  isAtAirport,
  isOnFirstLeg,
  radiusForAirportType,
  requiresGroundedStartupValidation,
  validatesFlightMovement,
} from './rulesByMissionPhase.ts';
import { isAfterGap } from './sampleContinuity.ts';
import { hasFiniteLiveValidationTelemetry, isMissionTelemetryFresh, isValidStartupFlightTelemetry } from './telemetryChecks.ts';

/** What is remembered of the flight until the next sample. Only `phase` and `record` are in the save. */
export interface TrackedFlight {
  readonly phase: MissionPhase;
  /** Where the aircraft was last seen, how fast it was, and how far it has flown. */
  readonly record: FlightValidation;
  /** True after a restart of the game, until a sample shows that the flight can go on. */
  readonly isRestored: boolean;
  /** True from a pause until the next usable sample, because the movement in between doesn't count. */
  readonly wasPaused: boolean;
  /** True when a pause or a jump has put the aircraft on the ground. It then has to fly again before it can arrive. */
  readonly mustFlyAgain: boolean;
  /** Whether the aircraft was on the ground in the last accepted sample. */
  readonly wasOnGround: boolean;
  /** The flight's record since the end of a round trip's first leg. Null until the aircraft has been seen after this leg. */
  readonly sinceStop: FlightValidation | null;
}

export type FlightEvent =
  | 'STANDS_AT_DEPARTURE'
  /** The aircraft stands at the destination, but was put there by a pause or a jump. */
  | 'HAS_TO_FLY_AGAIN'
  /** The aircraft rolls at the destination with less than 50 kt. */
  | 'ROLLS_OUT'
  /** The aircraft rolls at the destination with at most 35 kt. */
  | 'ROLLS_SLOWLY'
  | 'HAS_ARRIVED'
  /** The way back of a round trip begins. `sinceStop` is its record. */
  | 'FLIES_BACK';

export interface FlightFailure {
  readonly reason:
    | 'DISTANCE_INSUFFICIENT'
    | 'TELEPORT'
    | 'SLEW'
    | 'RESUME_ANCHOR_MISSING'
    | 'RESUME_NOT_GROUNDED'
    | 'OFFLINE_ARRIVAL_LANDING';
  /** The sample that shows the failure. */
  readonly sample: ReceivedFlightData;
  /** For a teleport, how far the aircraft can have flown, in nautical miles. 0 if the flight was interrupted for too long. */
  readonly limitNm?: number;
  /** Further values for the diagnostic log. */
  readonly extra?: Readonly<Record<string, number | boolean>>;
}

/** The flight after a sample, with what has happened. An event is repeated with each sample that shows it. */
interface JudgedFlight extends TrackedFlight {
  readonly events?: readonly FlightEvent[];
  readonly failure?: FlightFailure;
}

/** A sample, with what is known of the flight when it arrives. */
interface Step {
  readonly flight: TrackedFlight;
  readonly sample: ReceivedFlightData;
  /** The first usable sample since the game was started. */
  readonly firstSample: ReceivedFlightData | null;
  readonly mission: Pick<ActiveMission, 'isRoundTrip' | 'leg'>;
  readonly departure: Airport;
  readonly arrival: Airport;
  readonly landing: Pick<LandingDetection, 'crashForgiven' | 'touchdownValid'>;
  /** Whether the landing at the destination counts already. From then on, the player is allowed to move the aircraft anywhere. */
  readonly hasLanded: boolean;
  /** Whether the mission has to stay in its phase. */
  readonly isHeld: boolean;
  /** Milliseconds since the epoch. */
  readonly now: number;
}

const isStoppedAt = (sample: ReceivedFlightData, airport: Airport): boolean =>
  isAtAirport(positionOfSample(sample), airport) && isStoppedOnGroundTelemetry(sample.onGround, sample.groundSpeed);

/** Lets the mission wait for another take-off. Between the legs of a round trip, it already does. */
const beginAgain = (flight: TrackedFlight): JudgedFlight => ({
  ...flight,
  isRestored: false,
  phase: validatesFlightMovement(flight.phase) ? 'AT_DEPARTURE' : flight.phase,
});

/** Ends the flight because the aircraft's movements were impossible. The player keeps the mission until they give it up. */
const fail = ({ flight, sample, landing }: Step, failure: Omit<FlightFailure, 'sample'>): JudgedFlight => {
  // After a crash that was forgiven, the simulator can put the aircraft anywhere.
  if (landing.crashForgiven && failure.reason !== 'SLEW') return beginAgain(flight);
  // Without this phase and `invalidated`, a restart of the program would resume the flight.
  const record = { ...flight.record, invalidated: true };
  return { ...flight, phase: 'IDLE', record, isRestored: false, failure: { ...failure, sample } };
};

/** Goes on from where the aircraft is now, after a pause or a jump. The movement there doesn't count. */
const goOnFromHere = ({ flight, sample }: Step): JudgedFlight => {
  const { phase, record } = flight;
  const next = toPositionAndSpeed(sample);
  const { lastNormalPosition: before } = record;
  const hasStayed = before !== null && distanceNm(before, next.position) <= 0.5;
  // If the aircraft was on the ground here already, it had landed. Otherwise the player has put it here, and has to fly again.
  const hadLanded = flight.wasOnGround && hasStayed && !flight.mustFlyAgain;
  return {
    ...flight,
    record: validatesFlightMovement(phase) ? { ...record, ...toBaselineForNextSample(next) } : record,
    mustFlyAgain: phase === 'APPROACHING_ARRIVAL' && sample.onGround && !hadLanded,
    wasOnGround: sample.onGround,
  };
};

/**
 * Whether the aircraft can already have been as near to its destination. The simulator may then put it here, because the rest of
 * the way still has to be flown. It can also put a parked aircraft on another stand, which is a little nearer.
 */
const gainsNothing = ({ flight, sample, arrival }: Step): boolean => {
  const { nearestNm = Number.POSITIVE_INFINITY } = flight.record;
  return distanceNm(positionOfSample(sample), arrival) > nearestNm - radiusForAirportType(arrival.type);
};

/** Decides whether the player may go on after a jump. Simulators crash, and are started again from any state of the flight. */
const judgeJump = (step: Step, limitNm: number): JudgedFlight => {
  const { flight, sample, mission, departure, arrival } = step;
  const at = positionOfSample(sample);
  // The limit is 0 if the flight was interrupted for too long.
  const goesOn = limitNm > 0 && gainsNothing(step);
  // A state from just after the take-off also begins the flight again if the flight can't go on there.
  const beginsAtDeparture = isAtAirport(at, departure) && (sample.onGround || !goesOn);
  // On the way back of a round trip, `arrival` is the airport where the first leg began.
  const wasAtArrival = isAtAirport(flight.record.lastNormalPosition, arrival);
  const beginsAtFirstAirport = mission.leg === 2 && isAtAirport(at, arrival) && !wasAtArrival;
  if (beginsAtDeparture || beginsAtFirstAirport) return beginAgain(flight);
  if (!goesOn) return fail(step, { reason: 'TELEPORT', limitNm });
  const next = goOnFromHere(step);
  // An old state can be far from the destination, so the approach has to begin again.
  const phase = next.mustFlyAgain ? next.phase : 'IN_FLIGHT';
  // The game may not have seen all of the way to this state. `arrive` then lets the player fly the missing distance.
  return { ...next, phase, record: { ...next.record, takeoffPosition: at }, isRestored: false };
};

/** Whether the aircraft stands at the destination, but hadn't landed there when the game last saw it. */
const hasLandedUnseen = ({ flight: { record }, sample, landing, arrival }: Step): boolean => {
  const wasOnGround = isStoppedOnGroundTelemetry(true, record.lastGroundSpeedKts) || landing.touchdownValid === true;
  return isStoppedAt(sample, arrival) && !(wasOnGround && isAtAirport(record.lastNormalPosition, arrival));
};

/**
 * Checks the aircraft's way since the last accepted sample, and adds it to the flown distance. A restart of the game is a gap
 * like any other, except that a landing at the destination during it doesn't count.
 */
const checkWay = (step: Step): JudgedFlight => {
  const { sample, arrival } = step;
  const { record, isRestored } = step.flight;
  const next = toPositionAndSpeed(sample);
  if (isRestored && (record.lastNormalPosition === null || record.lastValidatedAt === null))
    return fail(step, { reason: 'RESUME_ANCHOR_MISSING' });
  const discontinuity = isRestored || isAfterGap(record, next.at);
  // While the simulator is paused, the game can be closed for a night. The aircraft can't have flown on for all this time.
  const lastValidatedAt = Math.max(record.lastValidatedAt ?? 0, next.at - MAX_FLIGHT_RECONNECT_MS);
  const state = isRestored ? { ...record, lastValidatedAt } : record;
  const moved = evaluateFlightValidationSample({ state, ...next, discontinuity, liveRecovery: true });
  const seenNm = Math.min(
    record.nearestNm ?? Number.POSITIVE_INFINITY,
    distanceNm(record.lastNormalPosition ?? next.position, arrival),
  );
  // During a gap, the aircraft can have come nearer unseen. The player may load such a state later, too.
  const nearestNm = discontinuity ? seenNm - moved.thresholdNm : seenNm;
  const flight = { ...step.flight, record: { ...moved.state, nearestNm } };
  if (moved.teleport) return judgeJump({ ...step, flight }, moved.thresholdNm);
  if (isRestored && hasLandedUnseen(step)) return fail(step, { reason: 'OFFLINE_ARRIVAL_LANDING' });
  return { ...flight, isRestored: false, wasOnGround: sample.onGround };
};

/** Decides after a restart whether a mission can go on that was waiting for a take-off when the game ended. */
const takeUpOnGround = (step: Step): JudgedFlight => {
  const { sample, departure, arrival } = step;
  const flight = { ...step.flight, isRestored: false };
  // A take-off while the game was closed isn't cheating. The flight counts from here if the aircraft is still near the airport.
  // Otherwise, the player is told to take off again.
  if (flight.phase === 'AT_DEPARTURE' || sample.onGround) return flight;
  // On the way back of a round trip, the aircraft must be able to have flown this far from the airport where the first leg ended.
  const next = toPositionAndSpeed(sample);
  const lastValidatedAt = (flight.record.restartWindowAnchorAt ?? next.at) - FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS;
  const state = { ...flight.record, lastValidatedAt };
  const { thresholdNm } = evaluateFlightValidationSample({ ...next, state, discontinuity: true, liveRecovery: true });
  const flownNm = distanceNm(arrival, next.position);
  const mayFly = thresholdNm > 0 && flownNm <= getStopoverRadiusNm(distanceNm(departure, arrival)) + thresholdNm;
  if (!mayFly) return fail(step, { reason: 'RESUME_NOT_GROUNDED' });
  return { ...flight, sinceStop: { ...startFlightValidationCheckpoint(next), totalFlownNm: flownNm } };
};

const judgeMovement = (step: Step): JudgedFlight => {
  const { flight, sample, arrival, firstSample } = step;
  const { phase, isRestored } = flight;
  if (step.hasLanded) {
    // After a restart, the player can't report the flight until the aircraft has been seen at the destination again.
    const isThere = sample.onGround && isAtAirport(positionOfSample(sample), arrival);
    return { ...flight, wasPaused: false, isRestored: isRestored && !isThere };
  }
  if (flight.wasPaused && !isRestored) return { ...goOnFromHere(step), wasPaused: false };
  // After a restart, the way to where the game first saw the aircraft is checked, even if the simulator has been paused since.
  const next = isRestored ? firstSample : sample;
  if (phase === 'IDLE' || phase === 'COMPLETED' || !next) return flight;
  if (sample.isSlewActive && phase !== 'AT_DEPARTURE') return fail(step, { reason: 'SLEW', extra: { slew_active: true } });
  if (!requiresGroundedStartupValidation(phase)) return checkWay({ ...step, sample: next });
  return isRestored ? takeUpOnGround({ ...step, sample: next }) : flight;
};

const begin = ({ flight, sample, departure }: Step): JudgedFlight =>
  isStoppedAt(sample, departure) ? { ...flight, events: ['STANDS_AT_DEPARTURE'] } : flight;

/** Whether the aircraft is too far from the departure airport to begin the flight there. */
export const isAwayFromDeparture = (sample: ReceivedFlightData, departure: Airport): boolean => {
  const state = startFlightValidationCheckpoint({ position: departure, at: 0 });
  return evaluateFlightValidationSample({ ...toPositionAndSpeed(sample), at: 0, state }).teleport;
};

const takeOff = (step: Step): JudgedFlight => {
  const { flight, sample, departure } = step;
  const { totalFlownNm, nearestNm, invalidated, firstTakeoffAt } = flight.record;
  const isFlying =
    isTakeoffTelemetry(sample.groundSpeed, sample.onGround) && !sample.isSlewActive && isValidStartupFlightTelemetry(sample);
  // After a crash, the simulator can show the aircraft at the departure airport, until the player loads a later state of the
  // flight. So what was flown before still counts, unless the flight has failed.
  const goesOn = !invalidated && gainsNothing(step);
  if (!isFlying || (isAwayFromDeparture(sample, departure) && !goesOn)) return flight;
  const record = {
    ...startFlightValidationCheckpoint(toPositionAndSpeed(sample)),
    ...(!invalidated && { totalFlownNm, nearestNm }),
    firstTakeoffAt: firstTakeoffAt ?? sample.backend_received_at ?? sample.receivedAt,
  };
  return { ...flight, phase: 'IN_FLIGHT', record };
};

const cruise = (step: Step): JudgedFlight => {
  const { flight, sample, departure, arrival } = step;
  const isNear = distanceNm(positionOfSample(sample), arrival) <= APPROACH_RADIUS_NM;
  if (isNear) return { ...flight, phase: 'APPROACHING_ARRIVAL' };
  return isStoppedAt(sample, departure) ? beginAgain(flight) : flight;
};

const arrive = (step: Step): JudgedFlight => {
  const { flight, sample, mission, departure, arrival } = step;
  const { phase, record } = flight;
  const { onGround, groundSpeed } = sample;
  const at = positionOfSample(sample);
  const contact = { atArrivalClose: isAtAirport(at, arrival), onGround, groundSpeed };
  if (!contact.atArrivalClose || !onGround) return flight;
  const hasStopped = isArrivalCompletionGroundContact({ ...contact, phase });
  const requiredNm = requiredFlightDistanceNm({
    departure: addBoundaryRadiusToAirport(departure),
    arrival: addBoundaryRadiusToAirport(arrival),
    currentPosition: at,
    takeoffPosition: record.takeoffPosition,
  });
  // If the landing already counts, the flown distance isn't checked again, because the player is allowed to move the aircraft
  // after the landing.
  if (!step.hasLanded && record.totalFlownNm < requiredNm) {
    // If the game first saw the aircraft in the air, it hasn't counted the distance flown before. That isn't cheating, but the
    // player has to fly the missing distance.
    const wasSeenLate = mission.leg !== 2 && !isAtAirport(record.takeoffPosition, departure);
    if (!hasStopped || wasSeenLate) return flight;
    const direct_distance_nm = distanceNm(departure, arrival);
    const extra = { direct_distance_nm, required_flown_nm: requiredNm, remaining_to_arr_nm: distanceNm(at, arrival) };
    return fail(step, { reason: 'DISTANCE_INSUFFICIENT', extra });
  }
  const events: FlightEvent[] = [];
  if (isArrivalPrepareGroundContact(contact)) events.push('ROLLS_OUT');
  if (isLandingMusicGroundContact(contact)) events.push('ROLLS_SLOWLY');
  if (hasStopped) events.push('HAS_ARRIVED');
  return { ...flight, phase: hasStopped && isOnFirstLeg(mission) ? 'INTER_STOP' : phase, events };
};

/**
 * Begins the way back of a round trip when the aircraft is far enough from the airport where the first leg ended. The distance
 * flown since the landing there counts for the way back, but not a distance over which the player moved the aircraft without
 * flying.
 */
const leaveStop = ({ flight, sample, departure, arrival }: Step): JudgedFlight => {
  const next = toPositionAndSpeed(sample);
  const begun = startFlightValidationCheckpoint(next);
  const state = flight.sinceStop ?? begun;
  const discontinuity = isAfterGap(state, next.at);
  const moved = evaluateFlightValidationSample({ state, ...next, discontinuity, liveRecovery: true });
  const sinceStop = moved.teleport ? { ...begun, totalFlownNm: state.totalFlownNm } : moved.state;
  const fromStopNm = distanceNm(next.position, arrival);
  const hasLeft = !sample.onGround && fromStopNm > getStopoverRadiusNm(distanceNm(departure, arrival));
  if (!hasLeft) return { ...flight, sinceStop };
  const totalFlownNm = Math.min(fromStopNm, sinceStop.totalFlownNm);
  return { ...flight, sinceStop: { ...begun, totalFlownNm }, events: ['FLIES_BACK'] };
};

const phases: Readonly<Record<MissionPhase, (step: Step) => JudgedFlight>> = {
  IDLE: begin,
  AT_DEPARTURE: takeOff,
  IN_FLIGHT: cruise,
  APPROACHING_ARRIVAL: arrive,
  INTER_STOP: leaveStop,
  COMPLETED: ({ flight }) => flight,
};

const judgePhase = (step: Step): JudgedFlight => {
  const { flight, sample, arrival } = step;
  // When the game was restarted during a pause, only the next sample ends the pause.
  if (flight.wasPaused) return flight;
  if (flight.mustFlyAgain && sample.onGround)
    return isStoppedAt(sample, arrival) ? { ...flight, events: ['HAS_TO_FLY_AGAIN'] } : flight;
  const flying = { ...flight, mustFlyAgain: false };
  return step.isHeld || flight.isRestored ? flying : phases[flight.phase]({ ...step, flight: flying });
};

/** To be called whenever a sample arrives, and again with the same sample when the phase has changed. */
export const judgeFlight = (step: Step): JudgedFlight => {
  const { flight, sample, now } = step;
  // The simulator reports arbitrary positions while the player is in its menus.
  const isUsable =
    isMissionTelemetryFresh(sample, now) && sample.simStateAtReceipt !== 0 && hasFiniteLiveValidationTelemetry(sample);
  if (!isUsable) return flight;
  const moved = judgeMovement(step);
  return moved.phase === flight.phase ? judgePhase({ ...step, flight: moved }) : moved;
};

/** To be called while the simulator is disconnected. After this gap, the aircraft is allowed to appear further away. */
export const interruptFlight = (flight: TrackedFlight, now: number): JudgedFlight =>
  validatesFlightMovement(flight.phase) && !flight.isRestored
    ? { ...flight, record: markFlightValidationDisconnected(flight.record, now) }
    : flight;
