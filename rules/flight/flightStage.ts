/** How far the player's flight has got, and what may still take it from him. The page and the main process both ask here. */
import type { ActiveMission, MissionPhase } from '../records/mission.ts';
import type { StoredMissionProgress } from '../records/missionProgress.ts';
import { isOnFirstLeg } from './missionPhase.ts';

/** In their order. */
export const flightStages = [
  'FLYING',
  /** Down at the arrival, after a landing that counts: the server is asked for the price. */
  'LANDED',
  /** It has stood there. */
  'STOPPED',
  'PRICED',
  /** By the player, who waits for the answer. */
  'REPORTED',
  'PAID',
] as const;

export type FlightStage = (typeof flightStages)[number];

/** As the save holds it. */
export interface FlightRecord {
  readonly mission: ActiveMission | null;
  readonly phase: MissionPhase;
  readonly progress: Pick<
    StoredMissionProgress,
    'settlementPrep' | 'landingDetection' | 'report' | 'postArrivalGraceGranted'
  > | null;
}

export const flightStageOf = ({ mission, phase, progress }: FlightRecord): FlightStage => {
  const { settlementPrep: price, landingDetection: landing, report, postArrivalGraceGranted } = progress ?? {};
  const isPriced = price?.ready === true && Boolean(price.settlement);
  if (phase === 'COMPLETED' || (isPriced && price.isPaid)) return 'PAID';
  // Of a crash and a price, the save keeps what came first.
  if (landing?.crashDetected && !isPriced) return 'FLYING';
  if (report) return 'REPORTED';
  if (isPriced) return 'PRICED';
  const hasStopped = postArrivalGraceGranted === true && !isOnFirstLeg(mission);
  const standsThere = hasStopped && phase === 'APPROACHING_ARRIVAL' && landing?.touchdownValid === true;
  // Once its price is asked for, the landing has been judged: the aircraft may fly on.
  if (!price?.requested && !standsThere) return 'FLYING';
  return hasStopped ? 'STOPPED' : 'LANDED';
};

/** What can happen to a flight. */
export type FlightEvent =
  | 'crash'
  /** The aircraft is where it can't have flown to, or was moved by hand, also while the program was closed. */
  | 'jump'
  /** For ten minutes. */
  | 'noSimulator'
  /** On a check ride. */
  | 'tooManyG'
  /** The game server shuts down, and settles what it finds. */
  | 'shutdown'
  | 'givenUp';

type MissionKind = 'ordinary' | 'contract' | 'checkRide';

const kindOf = ({ isCheckRide, isCompetitive }: ActiveMission): MissionKind =>
  isCheckRide ? 'checkRide' : isCompetitive ? 'contract' : 'ordinary';

/**
 * From which stage on an event leaves the flight alone. A check ride isn't priced: it has passed as soon as it has stopped.
 * Like a contract, it can be given up until it is reported. A contract never ends because the simulator is away.
 */
const safeFrom: Readonly<Record<FlightEvent, Readonly<Record<MissionKind, FlightStage>>>> = {
  crash: { ordinary: 'STOPPED', contract: 'STOPPED', checkRide: 'STOPPED' },
  jump: { ordinary: 'LANDED', contract: 'LANDED', checkRide: 'STOPPED' },
  noSimulator: { ordinary: 'LANDED', contract: 'FLYING', checkRide: 'STOPPED' },
  tooManyG: { ordinary: 'FLYING', contract: 'FLYING', checkRide: 'STOPPED' },
  shutdown: { ordinary: 'PAID', contract: 'PAID', checkRide: 'STOPPED' },
  givenUp: { ordinary: 'PRICED', contract: 'REPORTED', checkRide: 'REPORTED' },
};

const has = (stage: FlightStage, reached: FlightStage): boolean => flightStages.indexOf(stage) >= flightStages.indexOf(reached);

/** Whether the event may still end the flight, or take its pay. Without a mission there is nothing to end. */
export const mayEndFlight = (event: FlightEvent, flight: FlightRecord): boolean =>
  flight.mission !== null && !has(flightStageOf(flight), safeFrom[event][kindOf(flight.mission)]);
