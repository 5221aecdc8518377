/** Carries out the page's commands for a crew's search for its next mission. The state of the search is stored in the save. */
import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import type { CrewMissionSearchAnswer, CrewMissionSearchCommand } from '../../bridge/v1/autonomous.ts';
import { aiMissionExists, aiSearchDraw } from '../../rules/autonomous/chanceThatAirportHasMission.ts';
import {
  AI_SEARCH_WAIT_MS,
  isAiSearchInterruptible,
  isWaitingToSearchAgain,
  parseAiSearch,
} from '../../rules/autonomous/missionSearchAndFerryToStart.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiSearchPlan } from '../../rules/records/autonomousMissions.ts';
import { aiSearchContext, writeAiSearch } from '../mirror/missionSearchStateOfCrew.ts';
import { findAircraft } from '../save/gameState/fleet.ts';
import { readPlayerAircraftId } from '../save/playersCurrentAircraft.ts';

interface SearchSurroundings {
  /** Whether the aircraft has an unanswered request to start a mission or to move. */
  readonly pending: (aircraft: OwnedAircraftRow) => boolean;
  readonly maintenanceOverdue: (aircraft: OwnedAircraftRow) => boolean;
  /** Returns null for an airport that is closed or unknown. */
  readonly airportType: (icao: string) => string | null;
  /** Milliseconds since the epoch. */
  readonly now: number;
  readonly uuid?: () => string;
}

const refused = (code: string, plan: AiSearchPlan | null): CrewMissionSearchAnswer => ({ ok: false, plan, code });

/** Carries out the command in one transaction. An outdated search is deleted even if the command is refused. */
export const applyAiSearchCommand = (
  db: Database,
  aircraftId: number,
  command: CrewMissionSearchCommand,
  surroundings: SearchSurroundings,
): CrewMissionSearchAnswer =>
  db.transaction((): CrewMissionSearchAnswer => {
    const aircraft = findAircraft(db, aircraftId);
    if (!aircraft) return refused('AIRCRAFT_NOT_FOUND', null);
    const plan = parseAiSearch(aircraft.ai_search_json);
    if (surroundings.pending(aircraft)) return refused('AI_SEARCH_MUTATION_PENDING', plan);
    const isOverdue = () => command.action !== 'cancel' && surroundings.maintenanceOverdue(aircraft);
    if (!isFree(db, aircraft) || isOverdue()) return refused('AI_SEARCH_INELIGIBLE', plan);
    return command.action === 'cancel'
      ? cancel(db, aircraft, plan, command.searchId)
      : advance(db, aircraft, plan, command, surroundings);
  })();

const isFree = (db: Database, aircraft: OwnedAircraftRow): boolean =>
  aircraft.ai_status === 'IDLE' &&
  Boolean(aircraft.server_instance_id) &&
  (aircraft.remaining_life_hours ?? 1) > 0 &&
  !aircraft.hub_move_reserved &&
  !aircraft.wait_after_mission &&
  aircraft.status !== '정비중' &&
  readPlayerAircraftId(db) !== aircraft.id &&
  db.prepare("SELECT 1 FROM ai_missions WHERE aircraft_own_id = ? AND status = 'ACTIVE'").get(aircraft.id) === undefined;

/** Ends the search. The crew begins another search only after the player has allowed it. */
const cancel = (
  db: Database,
  aircraft: OwnedAircraftRow,
  plan: AiSearchPlan | null,
  searchId: string,
): CrewMissionSearchAnswer => {
  if (plan?.id !== searchId || !isAiSearchInterruptible(plan)) return refused('AI_SEARCH_STALE', plan);
  const isMoving = aircraft.transit_to_icao || aircraft.hub_move_eta || ['FERRY', 'DELIVERY'].includes(aircraft.status);
  if (isMoving) return refused('AI_SEARCH_INELIGIBLE', plan);
  db.prepare(
    `UPDATE owned_aircraft SET ai_search_json = NULL, ai_status = 'AWAITING_APPROVAL', dispatch_countdown_until = NULL
     WHERE id = ?`,
  ).run(aircraft.id);
  return { ok: true, plan: null };
};

const advance = (
  db: Database,
  aircraft: OwnedAircraftRow,
  stored: AiSearchPlan | null,
  command: Exclude<CrewMissionSearchCommand, { readonly action: 'cancel' }>,
  { airportType, now, uuid = randomUUID }: SearchSurroundings,
): CrewMissionSearchAnswer => {
  const { id, parked_icao: place, transit_to_icao } = aircraft;
  if (stored?.phase === 'hub_move') return refused('HUB_RETURN_PENDING', stored);
  const context = aiSearchContext(db, id);
  const isStale = stored !== null && stored.context !== context;
  if (isStale) writeAiSearch(db, id, null);
  const plan = isStale ? null : stored;
  if (transit_to_icao) return refused('AIRCRAFT_IN_TRANSIT', plan);

  const hasMission = (searchId: string, icao: string, type: string) => aiMissionExists(type, () => aiSearchDraw(searchId, icao));
  let next: AiSearchPlan;
  if (command.action === 'begin') {
    const isResting = plan?.phase === 'waiting';
    if (plan && isWaitingToSearchAgain(plan, now)) return refused('AI_SEARCH_WAITING', plan);
    const fresh = { version: 1, phase: 'searching', rolls: {}, candidate: null, retryAfterAt: null } as const;
    next = plan && !isResting ? plan : { ...fresh, id: uuid(), origin: place ?? '', context };
  } else {
    if (plan?.id !== command.searchId) return refused('AI_SEARCH_STALE', plan);
    next = plan;
  }

  if (command.action === 'roll') {
    if (next.phase !== 'searching') return refused('AI_SEARCH_STALE', next);
    const icao = command.icao.toUpperCase();
    const type = airportType(icao);
    return type === null
      ? refused('AIRPORT_NOT_FOUND', next)
      : { ok: true, plan: { ...next, rolls: { [icao]: hasMission(next.id, icao, type) } } };
  }
  if (command.action === 'select') {
    const { candidate } = command;
    const selected = parseAiSearch({ ...next, phase: 'candidate', candidate });
    if (next.phase !== 'searching') return refused('AI_SEARCH_STALE', next);
    if (!selected?.candidate) return refused('AI_SEARCH_INVALID_CANDIDATE', next);
    const type = airportType(candidate.departure);
    if (type === null || !hasMission(next.id, candidate.departure, type)) return refused('AI_SEARCH_STALE', next);
    next = selected;
  }
  if (command.action === 'wait') {
    db.prepare('UPDATE owned_aircraft SET dispatch_countdown_until = NULL WHERE id = ?').run(id);
    next = { ...next, phase: 'waiting', retryAfterAt: now + AI_SEARCH_WAIT_MS };
  }

  if (place !== next.origin && place !== next.candidate?.departure) return refused('AI_SEARCH_LOCATION_CHANGED', next);
  if (command.action !== 'check') writeAiSearch(db, id, next);
  return { ok: true, plan: next };
};
