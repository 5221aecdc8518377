/** Stores the missions that hired crews fly: which are under way, how far each has come, and how each ended. */
import type {
  MissionOrMaintenanceStatus,
  ServerCompletedCrewFlight,
  ServerCrewMission,
} from '../../rules/records/server/autonomousCalls.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import type { Mutable, PlayerGameState } from '../playerGameState.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';

export type CrewFlight = Mutable<ServerCrewMission>;

/**
 * What the server stores about a hired crew's mission besides the record that clients get. It is kept for good, because clients
 * can ask about old missions.
 */
interface Logbook {
  status: MissionOrMaintenanceStatus;
  /** When the server last stored the mission's progress, in milliseconds since the epoch. */
  anchoredAt: number;
  /** The factors by which reward events raise the pay and the experience. They are fixed when the mission begins. */
  readonly event: { readonly cash: number; readonly xp: number };
}

const MONTH_MS = 30 * 86_400_000;
/**
 * The flight time that a client claims can be this many seconds longer than the time that the server has measured, because clocks
 * and connections can lag.
 */
const TOLERANCE_SEC = 60;

const logbooks = (context: EndpointContext) => context.recordStore<Logbook>('autonomous missions');

export const addCrewFlight = (context: EndpointContext, session: CrewFlight, factors: Logbook['event']): void => {
  context.game.aiSessions.push(session);
  logbooks(context).put(session.session_id, { status: 'ACTIVE', anchoredAt: context.now, event: factors });
};

export const rewardFactorsOf = (context: EndpointContext, { session_id }: CrewFlight): Logbook['event'] =>
  refuseIfMissing(logbooks(context).get(session_id)).event;

/** Returns the hired crew's flight if it is under way. Otherwise throws a refusal that says how the flight has ended. */
export const findActiveCrewFlight = (context: EndpointContext, sessionId: string): CrewFlight => {
  const session = context.game.aiSessions.find(({ session_id }) => session_id === sessionId);
  if (session?.status === 'ACTIVE') return session;
  const { status } = refuseIfMissing(logbooks(context).get(sessionId));
  throw conflict('SESSION_NOT_ACTIVE', { status, detail_expired: status === 'COMPLETED' && !session });
};

/** Stores the flight time that the client claims. Throws when the client claims more time than has passed. */
export const storeCrewFlightProgress = (context: EndpointContext, session: CrewFlight, claimedSec: number): void => {
  const logbook = refuseIfMissing(logbooks(context).get(session.session_id));
  const limit = session.anchor_elapsed_sec + (context.now - logbook.anchoredAt) / 1000 + TOLERANCE_SEC;
  if (claimedSec > limit) throw conflict('PROGRESS_REJECTED', { limit_sec: Math.floor(limit) });
  if (claimedSec <= session.anchor_elapsed_sec) return;
  session.anchor_elapsed_sec = Math.min(claimedSec, session.total_sec);
  logbooks(context).put(session.session_id, { ...logbook, anchoredAt: context.now });
};

export const endCrewFlight = (context: EndpointContext, session: CrewFlight, status: MissionOrMaintenanceStatus): void => {
  session.status = status;
  session.completed_at = context.time;
  logbooks(context).put(session.session_id, { ...refuseIfMissing(logbooks(context).get(session.session_id)), status });
};

/**
 * Ends the flight without pay. Aircraft and crew stay at the departure airport, because the server moves them only when a flight
 * is completed.
 */
export const cancelCrewFlight = (context: EndpointContext, session: CrewFlight): CrewFlight => {
  endCrewFlight(context, session, 'CANCELLED');
  context.game.aiSessions = context.game.aiSessions.filter((one) => one !== session);
  return session;
};

/** Cancels the flights of an employee who is leaving the company. Returns the ids of these flights. */
export const cancelFlightsOfEmployee = (context: EndpointContext, employeeId: string): string[] =>
  context.game.aiSessions
    .filter(
      ({ status, ...crew }) => status === 'ACTIVE' && [crew.pilot_instance_id, crew.copilot_instance_id].includes(employeeId),
    )
    .map((session) => cancelCrewFlight(context, session).session_id);

/** Returns the completed flights in the form that the client's map needs. */
export const completedCrewFlights = ({ aiSessions }: PlayerGameState): ServerCompletedCrewFlight[] =>
  aiSessions.flatMap(({ status, completed_at, ...session }) =>
    status === 'COMPLETED' && completed_at ? [toMapFlight({ ...session, completed_at })] : [],
  );

export const toMapFlight = ({
  session_id,
  aircraft_instance_id,
  dep_icao,
  arr_icao,
  completed_at,
}: ServerCompletedCrewFlight): ServerCompletedCrewFlight => ({
  session_id,
  aircraft_instance_id,
  dep_icao,
  arr_icao,
  completed_at,
});

/** Deletes the details of missions that ended more than a month ago. The server still remembers how each has ended. */
export const forgetOldCrewFlights = ({ game, now }: EndpointContext): void => {
  const isOld = ({ completed_at }: CrewFlight) => completed_at !== null && Date.parse(completed_at) < now - MONTH_MS;
  if (game.aiSessions.some(isOld)) game.aiSessions = game.aiSessions.filter((session) => !isOld(session));
};
