/**
 * Tells how far the player's flight has got, and which events can still end it. Both the page and the main process use these
 * rules.
 */
import type { ActiveMission, MissionPhase } from '../records/mission.ts';
import type { StoredMissionProgress } from '../records/missionProgress.ts';
import { isOnFirstLeg } from './rulesByMissionPhase.ts';

/** The stages, in the order in which a flight reaches them. */
export const flightStages = [
  'FLYING',
  /** The aircraft has landed at the arrival airport, and the server has been asked to price the flight. */
  'LANDED',
  /** The aircraft has come to a stop at the arrival airport. */
  'STOPPED',
  'PRICED',
  /** The player has reported the flight, and waits for the server's answer. */
  'REPORTED',
  'PAID',
] as const;

export type FlightStage = (typeof flightStages)[number];

/** What the save holds about the player's flight. */
export interface CurrentFlightState {
  readonly mission: ActiveMission | null;
  readonly phase: MissionPhase;
  readonly progress: Pick<
    StoredMissionProgress,
    'settlementPrep' | 'landingDetection' | 'report' | 'postArrivalGraceGranted'
  > | null;
}

export const flightStageOf = ({ mission, phase, progress }: CurrentFlightState): FlightStage => {
  const { settlementPrep: price, landingDetection: landing, report, postArrivalGraceGranted } = progress ?? {};
  const isPriced = price?.ready === true && Boolean(price.settlement);
  if (phase === 'COMPLETED' || (isPriced && price.isPaid)) return 'PAID';
  // If the save holds both a price and a crash, the flight was priced first, and the crash no longer matters.
  if (landing?.crashDetected && !isPriced) return 'FLYING';
  if (report) return 'REPORTED';
  if (isPriced) return 'PRICED';
  const hasStopped = postArrivalGraceGranted === true && !isOnFirstLeg(mission);
  const standsThere = hasStopped && phase === 'APPROACHING_ARRIVAL' && landing?.touchdownValid === true;
  // Once the price has been requested, the flight counts as landed, even if the aircraft takes off again.
  if (!price?.requested && !standsThere) return 'FLYING';
  return hasStopped ? 'STOPPED' : 'LANDED';
};

/** The events that can end a flight. */
export type FlightEndCause =
  | 'crash'
  /** The aircraft was moved to another position without flying there, while the program was running or closed. */
  | 'jump'
  /** The simulator has been disconnected for ten minutes. */
  | 'noSimulator'
  /** The g-force was too high for a check ride. */
  | 'tooManyG'
  /** The game server shuts down, and settles the flights that are under way. */
  | 'shutdown'
  | 'givenUp';

type MissionKind = 'ordinary' | 'contract' | 'checkRide';

const kindOf = ({ isCheckRide, isCompetitive }: ActiveMission): MissionKind =>
  isCheckRide ? 'checkRide' : isCompetitive ? 'contract' : 'ordinary';

/**
 * For each event and kind of mission, the stage from which the event can no longer end the flight. A check ride has no price: it
 * is passed once the aircraft has stopped. Check rides and contracts can be given up until they are reported. Losing the
 * simulator never ends a contract.
 */
const safeFrom: Readonly<Record<FlightEndCause, Readonly<Record<MissionKind, FlightStage>>>> = {
  crash: { ordinary: 'STOPPED', contract: 'STOPPED', checkRide: 'STOPPED' },
  jump: { ordinary: 'LANDED', contract: 'LANDED', checkRide: 'STOPPED' },
  noSimulator: { ordinary: 'LANDED', contract: 'FLYING', checkRide: 'STOPPED' },
  tooManyG: { ordinary: 'FLYING', contract: 'FLYING', checkRide: 'STOPPED' },
  shutdown: { ordinary: 'PAID', contract: 'PAID', checkRide: 'STOPPED' },
  givenUp: { ordinary: 'PRICED', contract: 'REPORTED', checkRide: 'REPORTED' },
};

const has = (stage: FlightStage, reached: FlightStage): boolean => flightStages.indexOf(stage) >= flightStages.indexOf(reached);

/**
 * The events that are harmless before the take-off. Until then, the player can close the simulator for as long as they like, and
 * the simulator can let the aircraft drop onto its stand, for example when the player loads another one.
 */
const harmlessBeforeTakeoff: readonly FlightEndCause[] = ['noSimulator', 'tooManyG'];

/** Whether the event can still end the flight. Returns false when there is no mission. */
export const canEventEndFlight = (event: FlightEndCause, flight: CurrentFlightState): boolean => {
  const { mission, phase } = flight;
  const isBeforeTakeoff = phase === 'IDLE' || phase === 'AT_DEPARTURE';
  if (mission === null || (isBeforeTakeoff && harmlessBeforeTakeoff.includes(event))) return false;
  return !has(flightStageOf(flight), safeFrom[event][kindOf(mission)]);
};
