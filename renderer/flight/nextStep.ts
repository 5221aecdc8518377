/**
 * What the player can do next for his flight, in one sentence. Null while he flies and all is well, and while a button
 * says it. As long as a flight can't lead to its pay as it stands, there is one.
 */
import { msfsAirportCode } from '../../rules/airports/airportCode.ts';
import type { FlightStage } from '../../rules/flight/flightStage.ts';
import { findContractObstacle, isCompetitivePreDeparture } from '../../rules/flight/flightState.ts';
import { missingFlightDistanceNm, positionOf } from '../../rules/flight/flightValidation.ts';
import { isStoppedOnGroundTelemetry } from '../../rules/flight/groundContact.ts';
import type { Refusal } from '../../rules/missions/eligibility.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import type { ReceivedFlightData } from '../../rules/records/telemetry.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import type { MissionState } from '../state/missionState.ts';
import type { PlayerState } from '../state/playerState.ts';
import type { TextKey } from '../texts/texts.ts';
import { timeOfDay } from '../time/useMinute.ts';
import type { FlightScreen } from './flightScreen.ts';
import { currentStage } from './ownFlight.ts';
import { areaOf, isAtAirport } from './trackedFlight.ts';

export type NextStep = Refusal<TextKey>;

/** All that decides it. */
interface Known {
  readonly mission: ActiveMission;
  readonly flight: MissionState;
  readonly screen: FlightScreen;
  /** Null while the simulator shows no flight. */
  readonly sample: ReceivedFlightData | null;
  readonly player: Pick<PlayerState, 'aircraft' | 'currentAirportIcao'>;
}

type Look = (known: Known) => NextStep | null;

const say = (textKey: TextKey): NextStep => ({ textKey });

const standsAt = ({ sample }: Known, airport: Airport | null): boolean =>
  sample !== null && airport !== null && isAtAirport(positionOf(sample), airport);

const contractTexts = {
  miss_err_not_at_departure: 'mas_next_travel',
  miss_err_not_here: 'mas_next_fetch',
  miss_err_aircraft_nf: 'mas_next_useless',
  miss_err_grounded: 'mas_next_useless',
} as const satisfies Record<NonNullable<ReturnType<typeof findContractObstacle>>['textKey'], TextKey>;

/** A claimed contract begins only where the player and its aircraft stand, and lapses when they don't in time. */
const awaitContract: Look = ({ mission, player: { aircraft: fleet, currentAirportIcao } }) => {
  if (!isCompetitivePreDeparture(mission)) return null;
  const obstacle = findContractObstacle(mission, currentAirportIcao, fleet);
  const { status, ai_status } = fleet.find(({ id }) => id === mission.selectedAircraftId) ?? {};
  const values = { time: timeOfDay(parseServerTimeMs(mission.competitiveDepartureDeadlineAt ?? '')), ...obstacle?.values };
  if (status === '정비중') return { textKey: 'mas_next_workshop', values };
  if (ai_status === 'TRANSIT' || ai_status === 'ON_MISSION_AI') return { textKey: 'mas_next_wait', values };
  return obstacle && { textKey: contractTexts[obstacle.textKey], values };
};

/** Whoever flies already has to begin anew, whatever has kept the mission from beginning. */
const beganTooEarly: Look = ({ sample }) => (sample?.onGround === false ? say('mas_next_begin') : null);

const beginsElsewhere: Look = (known) => {
  const { sample, screen } = known;
  return sample?.onGround && screen.departure && !standsAt(known, screen.departure) ? say('mas_next_park') : null;
};

/** It rolls already, or is being moved by hand. */
const hasToStop: Look = ({ sample }) =>
  sample && (sample.isSlewActive || !isStoppedOnGroundTelemetry(sample.onGround, sample.groundSpeed))
    ? say('mas_next_park')
    : null;

const isRefused: Look = ({ screen }) => screen.departureError;

const leftUnseen: Look = ({ screen }) => (screen.isAwayFromDeparture ? say('mas_next_depart') : null);

/** What is still being looked up may fit. */
const hasWrongAircraft: Look = ({ screen: { isAircraftMismatch, recognised } }) =>
  isAircraftMismatch && recognised?.notice !== 'scanning' ? say('mas_next_misfit') : null;

const lacksMiles: Look = ({ flight, screen: { departure, arrival } }) => {
  if (!departure || !arrival) return null;
  const missingNm = missingFlightDistanceNm(areaOf(departure), areaOf(arrival), flight.flightValidation);
  return missingNm > 0 ? { textKey: 'mas_next_miles', values: { nm: Math.ceil(missingNm) } } : null;
};

const standsElsewhere: Look = (known) => {
  const { sample, screen } = known;
  const hasStopped = sample && isStoppedOnGroundTelemetry(sample.onGround, sample.groundSpeed);
  return hasStopped && screen.arrival && !standsAt(known, screen.arrival) ? say('mas_next_elsewhere') : null;
};

/** The way back of a round trip begins at its stop. If the player took off elsewhere, it would be too short to count. */
const returnsFromElsewhere: Look = (known) =>
  standsElsewhere(known) && { textKey: 'mas_next_park', values: { from: msfsAirportCode(known.mission.arrival) } };

const hasLandedInVain: Look = ({ screen: { landedAt, isAircraftMismatch } }) => {
  if (landedAt === null) return null;
  return say(isAircraftMismatch ? 'mas_next_aircraft' : 'mas_next_land');
};

/** What can keep a flight from its pay until it has landed, the first thing to do first. */
const obstacles: Readonly<Record<MissionPhase, readonly Look[]>> = {
  IDLE: [awaitContract, beganTooEarly, beginsElsewhere, hasWrongAircraft, isRefused, hasToStop],
  AT_DEPARTURE: [beginsElsewhere, leftUnseen, hasWrongAircraft],
  IN_FLIGHT: [hasWrongAircraft, lacksMiles, standsElsewhere],
  APPROACHING_ARRIVAL: [lacksMiles, hasLandedInVain, hasWrongAircraft, standsElsewhere],
  INTER_STOP: [hasWrongAircraft, returnsFromElsewhere],
  COMPLETED: [],
};

const fly: Look = (known) => {
  const { flight, screen } = known;
  if (screen.isReportRefused) return say('mas_refused');
  if (screen.hasFailed || screen.checkRideFailed) return say('mas_next_lost');
  // The server is being told.
  if (flight.landingDetection.crashDetected) return null;
  for (const look of obstacles[flight.phase]) {
    const step = look(known);
    if (step) return step;
  }
  return null;
};

const report: Look = ({ flight }) => (flight.canComplete ? null : say('mas_next_show'));

/** The server prices all but check rides. Its price isn't asked for as long as nobody knows which aircraft has landed. */
const awaitPrice: Look = (known) => {
  const { mission, flight, screen } = known;
  if (flight.settlementPrep.blockedCode) return say('mas_prep_blocked');
  const isJudged = flight.settlementPrep.requested;
  if (isJudged && !mission.isCheckRide) return say('mas_prep_preparing');
  // A passed check ride stays passed. Its aircraft only has to be shown again.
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

export const nextStepOf: Look = (known) =>
  known.screen.openWish ? say('mas_unanswered') : stages[currentStage(known.flight)](known);

/** The game's own work, or the server's: the flight is safe. */
const news = ['mas_unanswered', 'mas_next_show', 'mas_prep_preparing', 'mas_prep_blocked'] as const;
type Obstacle = Refusal<Exclude<TextKey, (typeof news)[number]>>;

/** As things stand, the flight leads to no pay. */
export const isObstacle = (step: NextStep | null): step is Obstacle =>
  step !== null && !news.some((textKey) => textKey === step.textKey);
