/** Checks that a mission or ferry still belongs to the crew's current search, and pauses a search after a refusal. */
import type { Database } from 'better-sqlite3';
import { AI_SEARCH_WAIT_MS } from '../../rules/autonomous/missionSearchAndFerryToStart.ts';
import type { AiMissionCandidate } from '../../rules/records/autonomousMissions.ts';
import { aiSearchContext, readAiSearch, writeAiSearch } from '../mirror/missionSearchStateOfCrew.ts';
import { findAircraft } from '../save/gameState/fleet.ts';

/**
 * Throws an error code if the aircraft isn't free, or the mission or ferry flight doesn't belong to the crew's current search.
 * `searchId` must be null for an aircraft without a search.
 */
export const assertAiSearchMutation = (
  db: Database,
  aircraftId: number,
  searchId: string | null,
  candidate?: AiMissionCandidate,
): void => {
  const plan = readAiSearch(db, aircraftId);
  if (!plan) {
    if (searchId) throw new Error('AI_SEARCH_STALE');
    return;
  }
  const aircraft = findAircraft(db, aircraftId);
  const isFree =
    aircraft?.ai_status === 'IDLE' &&
    !aircraft.transit_to_icao &&
    aircraft.status !== '정비중' &&
    (aircraft.remaining_life_hours ?? 1) > 0 &&
    !aircraft.hub_move_reserved &&
    !aircraft.wait_after_mission;
  if (!isFree) throw new Error('AI_SEARCH_INELIGIBLE');
  const isSame =
    plan.id === searchId &&
    ['candidate', 'ferry', 'ready'].includes(plan.phase) &&
    plan.context === aiSearchContext(db, aircraftId) &&
    // The missions are compared as JSON, so their fields must also be in the same order.
    (!candidate || JSON.stringify(candidate) === JSON.stringify(plan.candidate));
  if (!isSame) throw new Error('AI_SEARCH_STALE');
};

/** Pauses the crew's search for `AI_SEARCH_WAIT_MS`. `now` is in milliseconds since the epoch. */
export const waitAiSearch = (db: Database, aircraftId: number, now: number): void => {
  const plan = readAiSearch(db, aircraftId);
  if (plan) writeAiSearch(db, aircraftId, { ...plan, phase: 'waiting', retryAfterAt: now + AI_SEARCH_WAIT_MS });
};
