/**
 * Finds the hint that tells the player what to do next. There is always a hint if the flight, as it stands, wouldn't be paid.
 * There is no hint while all is well, or if a button already tells the player what to do.
 */
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { isAwayFromDeparture } from '../../rules/flight/flightJudge.ts';
import type { FlightStage } from '../../rules/flight/flightStage.ts';
import { isStoppedOnGroundTelemetry } from '../../rules/flight/groundContact.ts';
import { findContractStartObstacle, isCompetitivePreDeparture } from '../../rules/flight/restrictionsDuringMission.ts';
import { getMissingDetourNm, positionOfSample } from '../../rules/flight/resumableFlightValidation.ts';
import { addBoundaryRadiusToAirport, isAtAirport, isOnFirstLeg } from '../../rules/flight/rulesByMissionPhase.ts';
import type { TextKeyWithValues } from '../../rules/missions/aircraftAndCrewEligibility.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import type { MissionState } from '../state/missionStoreTypes.ts';
import type { PlayerState } from '../state/playerStoreTypes.ts';
import type { TextKey } from '../texts/texts.ts';
import { formatTimeOfDay } from '../time/useCurrentMinute.ts';
import { currentFlightStage } from './currentFlightStage.ts';
import type { UnsavedFlightState } from './unsavedFlightState.ts';

export type FlightHint = TextKeyWithValues<TextKey>;

/** Everything that decides which hint the player reads. */
interface Known {
  readonly mission: ActiveMission;
  readonly flight: MissionState;
  readonly screen: UnsavedFlightState;
  /** The newest sample. Null while the simulator shows no flight. */
  readonly sample: ReceivedFlightData | null;
  readonly player: Pick<PlayerState, 'aircraft' | 'currentAirportIcao'>;
}

type Look = (known: Known) => FlightHint | null;

const say = (textKey: TextKey): FlightHint => ({ textKey });

const standsAt = ({ sample }: Known, airport: Airport | null): boolean =>
  sample !== null && airport !== null && isAtAirport(positionOfSample(sample), airport);

const contractTexts = {
  miss_err_not_at_departure: 'mas_next_travel',
  miss_err_not_here: 'mas_next_fetch',
  miss_err_aircraft_nf: 'mas_next_useless',
  miss_err_grounded: 'mas_next_useless',
} as const satisfies Record<NonNullable<ReturnType<typeof findContractStartObstacle>>['textKey'], TextKey>;

/**
 * Tells what keeps a claimed contract from beginning. The player and the aircraft must be at the departure airport before the
 * deadline.
 */
const awaitContract: Look = ({ mission, player: { aircraft: fleet, currentAirportIcao } }) => {
  if (!isCompetitivePreDeparture(mission)) return null;
  const obstacle = findContractStartObstacle(mission, currentAirportIcao, fleet);
  const { status, ai_status } = fleet.find(({ id }) => id === mission.selectedAircraftId) ?? {};
  const values = { time: formatTimeOfDay(parseServerTimeMs(mission.competitiveDepartureDeadlineAt ?? '')), ...obstacle?.values };
  if (status === '정비중') return { textKey: 'mas_next_workshop', values };
  if (ai_status === 'TRANSIT' || ai_status === 'ON_MISSION_AI') return { textKey: 'mas_next_wait', values };
  return obstacle && { textKey: contractTexts[obstacle.textKey], values };
};

/** A player who is already in the air has to start again on the ground, whatever has kept the mission from beginning. */
const beganTooEarly: Look = ({ sample }) => (sample?.onGround === false ? say('mas_next_begin') : null);

const beginsElsewhere: Look = (known) => {
  const { sample, screen } = known;
  return sample?.onGround && screen.departure && !standsAt(known, screen.departure) ? say('mas_next_park') : null;
};

/** Tells the player to stop an aircraft that is rolling already, or is being moved in slew mode. */
const hasToStop: Look = ({ sample }) =>
  sample && (sample.isSlewActive || !isStoppedOnGroundTelemetry(sample.onGround, sample.groundSpeed))
    ? say('mas_next_park')
    : null;

const isRefused: Look = ({ screen }) => screen.departureError;

const leftUnseen: Look = ({ sample, screen: { departure } }) =>
  sample && departure && isAwayFromDeparture(sample, departure) ? say('mas_next_depart') : null;

/** While the aircraft is still being looked up, the player isn't warned, because the aircraft may turn out to fit. */
const hasWrongAircraft: Look = ({ screen: { isAircraftMismatch, recognised } }) =>
  isAircraftMismatch && recognised?.notice !== 'scanning' ? say('mas_next_misfit') : null;

const lacksMiles: Look = ({ flight, screen: { departure, arrival } }) => {
  if (!departure || !arrival) return null;
  const missingNm = getMissingDetourNm(
    addBoundaryRadiusToAirport(departure),
    addBoundaryRadiusToAirport(arrival),
    flight.flightValidation,
  );
  return missingNm > 0 ? { textKey: 'mas_next_miles', values: { nm: Math.ceil(missingNm) } } : null;
};

const standsElsewhere: Look = (known) => {
  const { sample, screen } = known;
  const hasStopped = sample && isStoppedOnGroundTelemetry(sample.onGround, sample.groundSpeed);
  return hasStopped && screen.arrival && !standsAt(known, screen.arrival) ? say('mas_next_elsewhere') : null;
};

/**
 * Tells the player to begin the way back of a round trip at the airport where the first leg ended. From another airport, the
 * flight could be too short to be paid.
 */
const returnsFromElsewhere: Look = (known) =>
  standsElsewhere(known) && { textKey: 'mas_next_park', values: { from: msfsAirportCode(known.mission.arrival) } };

const hasLandedInVain: Look = ({ screen: { landedAt, isAircraftMismatch } }) => {
  if (landedAt === null) return null;
  return say(isAircraftMismatch ? 'mas_next_aircraft' : 'mas_next_land');
};

/** Tells the player to stop an aircraft that still rolls after its landing. The first leg of a round trip isn't reported. */
const hasToParkThere: Look = (known) => {
  const { mission, flight, screen } = known;
  const hasLandedThere = flight.landingDetection.touchdownValid === true && standsAt(known, screen.arrival);
  return hasLandedThere && !isOnFirstLeg(mission) ? say('mas_next_show') : null;
};

/**
 * For each phase, what can keep a flight that hasn't landed yet from being paid. The player reads the first obstacle that
 * applies.
 */
const obstacles: Readonly<Record<MissionPhase, readonly Look[]>> = {
  IDLE: [awaitContract, beganTooEarly, beginsElsewhere, hasWrongAircraft, isRefused, hasToStop],
  AT_DEPARTURE: [beginsElsewhere, hasWrongAircraft, leftUnseen],
  IN_FLIGHT: [hasWrongAircraft, lacksMiles, standsElsewhere],
  APPROACHING_ARRIVAL: [lacksMiles, hasLandedInVain, hasWrongAircraft, standsElsewhere, hasToParkThere],
  INTER_STOP: [hasWrongAircraft, returnsFromElsewhere],
  COMPLETED: [],
};

const fly: Look = (known) => {
  const { flight, screen } = known;
  if (screen.isReportRefused) return say('mas_refused');
  if (screen.hasFailed || screen.checkRideFailed) return say('mas_next_lost');
  // After a crash, the player has nothing to do, because the game is already reporting the crash to the server.
  if (flight.landingDetection.crashDetected) return null;
  for (const look of obstacles[flight.phase]) {
    const hint = look(known);
    if (hint) return hint;
  }
  return null;
};

const report: Look = ({ flight }) => (flight.canComplete ? null : say('mas_next_show'));

/**
 * After the landing, tells what is still missing before the server can price the flight. The server is asked for the price only
 * when the landed aircraft is known, and never for a check ride.
 */
const awaitPrice: Look = (known) => {
  const { mission, flight, screen } = known;
  if (flight.settlementPrep.blockedCode) return say('mas_prep_blocked');
  const isJudged = flight.settlementPrep.requested;
  if (isJudged && !mission.isCheckRide) return say('mas_prep_preparing');
  // If the check ride has been passed already, the player only has to load the aircraft of the check ride again.
  if (screen.isAircraftMismatch) return say(isJudged ? 'mas_next_show' : 'mas_next_aircraft');
  return mission.isCheckRide ? report(known) : null;
};

const stages: Readonly<Record<FlightStage, Look>> = {
  FLYING: fly,
  LANDED: awaitPrice,
  STOPPED: awaitPrice,
  PRICED: report,
  REPORTED: () => null,
  PAID: () => null,
};

export const findFlightHint: Look = (known) =>
  known.screen.openWish ? say('mas_unanswered') : stages[currentFlightStage(known.flight)](known);

/** The only texts that don't name an obstacle to the flight's pay. */
const news = ['mas_unanswered', 'mas_next_show', 'mas_prep_preparing', 'mas_prep_blocked'] as const;
type Obstacle = TextKeyWithValues<Exclude<TextKey, (typeof news)[number]>>;

/** Whether the hint names an obstacle that would keep the flight from being paid. */
export const isPayObstacle = (hint: FlightHint | null): hint is Obstacle =>
  hint !== null && !news.some((textKey) => textKey === hint.textKey);
