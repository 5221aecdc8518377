/** Reads from the save the plan by which an aircraft's crew looks for its next mission. */
import type { OwnedAircraftRow } from '../records/aircraft.ts';
import type { AiMissionCandidate, AiSearchPlan } from '../records/autonomousMissions.ts';
import type { ComputerClockMs } from '../times.ts';
import { anything, parseAndCheckJson } from '../valueShapes.ts';

/** How long a crew waits after a search that found nothing. */
export const AI_SEARCH_WAIT_MS = 5 * 60_000;

/** Whether the player can stop the search in this phase. */
const interruptible: Readonly<Record<AiSearchPlan['phase'], boolean>> = {
  searching: true,
  candidate: true,
  ferry: false,
  ready: true,
  waiting: true,
  hub_move: false,
};

type Fields = Readonly<Record<string, unknown>>;
const isFields = (value: unknown): value is Fields => typeof value === 'object' && value !== null;
const hasTexts = (fields: Fields, ...keys: string[]): boolean => keys.every((key) => typeof fields[key] === 'string');
const hasNumbers = (fields: Fields, ...keys: string[]): boolean => keys.every((key) => Number.isFinite(fields[key]));

export const isWellFormedCrewMission = (value: unknown): value is AiMissionCandidate =>
  isFields(value) &&
  hasTexts(value, 'departure', 'arrival', 'missionType', 'aircraftCategory') &&
  hasNumbers(value, 'loadFactor', 'variation', 'durationOffsetMin');

const isPlan = (value: unknown): value is AiSearchPlan =>
  isFields(value) &&
  value.version === 1 &&
  hasTexts(value, 'id', 'origin', 'context', 'phase') &&
  Object.hasOwn(interruptible, String(value.phase)) &&
  isFields(value.rolls) &&
  !Array.isArray(value.rolls) &&
  Object.values(value.rolls).every((roll) => typeof roll === 'boolean') &&
  (value.retryAfterAt === null || hasNumbers(value, 'retryAfterAt')) &&
  (value.candidate === undefined || value.candidate === null || isWellFormedCrewMission(value.candidate));

/**
 * Returns the crew's search plan, or null when there is none. `stored` is the string from the save, or the object parsed from it.
 */
export const parseAiSearch = (stored: unknown): AiSearchPlan | null => {
  // An unreadable plan counts as none, so the crew begins a new search.
  const value = typeof stored === 'string' ? parseAndCheckJson(stored, anything) : stored;
  return isPlan(value) ? value : null;
};

/**
 * Whether the crew still waits after a search that found nothing. If more time is left than any wait lasts, the clock was put
 * back, and the wait counts as over.
 */
export const isWaitingToSearchAgain = (
  { phase, retryAfterAt }: Pick<AiSearchPlan, 'phase' | 'retryAfterAt'>,
  now: ComputerClockMs,
): boolean => {
  const left = (retryAfterAt ?? 0) - now;
  return phase === 'waiting' && left > 0 && left <= AI_SEARCH_WAIT_MS;
};

export const isAiSearchInterruptible = (stored: unknown): boolean => {
  const plan = parseAiSearch(stored);
  return plan !== null && interruptible[plan.phase];
};

type SearchingAircraft = Pick<
  OwnedAircraftRow,
  'ai_search_json' | 'ai_status' | 'status' | 'hub_move_eta' | 'transit_to_icao' | 'transit_from_icao' | 'parked_icao'
>;

/** Returns the plan while the aircraft flies to the airport where its next mission begins, and null otherwise. */
export const getAiSearchFerry = (aircraft: SearchingAircraft): AiSearchPlan | null => {
  const plan = parseAiSearch(aircraft.ai_search_json);
  if (!plan?.candidate) return null;
  const { departure } = plan.candidate;
  const isFlying =
    plan.phase === 'ferry' &&
    aircraft.ai_status === 'TRANSIT' &&
    aircraft.status === 'FERRY' &&
    !aircraft.hub_move_eta &&
    departure !== plan.origin &&
    departure === aircraft.transit_to_icao &&
    plan.origin === (aircraft.transit_from_icao || aircraft.parked_icao);
  return isFlying ? plan : null;
};
