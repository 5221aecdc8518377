/**
 * Runs a crew's search for a mission step by step. The main process keeps the plan of the search, and can end the search at any
 * step.
 */
import type { CrewMissionSearchAnswer, CrewMissionSearchCommand } from '../../bridge/v1/autonomous.ts';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import type { AiMissionCandidate, AiSearchPlan } from '../../rules/records/autonomousMissions.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import type { RunwayCheckResult } from './usableRunwaysInSimulator.ts';

interface SearchSurroundings {
  readonly command: (command: CrewMissionSearchCommand) => Promise<CrewMissionSearchAnswer>;
  /** Whether the search has to stop, because the player needs the aircraft or no longer flies. */
  readonly cancelled: () => boolean;
  /** The airports where a mission could begin, in the order in which they are searched. */
  readonly airports: () => AsyncIterable<string>;
  /** Returns the best mission that begins at this airport, and ends at an airport that `accepts` allows. */
  readonly generate: (icao: string, accepts: (arrival: string) => Promise<boolean>) => Promise<AiMissionCandidate | null>;
  readonly verify: (icao: string) => Promise<RunwayCheckResult>;
  readonly ferry: (plan: AiSearchPlan & { readonly candidate: AiMissionCandidate }) => Promise<unknown>;
  readonly onSearchStarted?: () => void;
  readonly onSearchWaiting?: () => void;
}

export interface FoundMission {
  readonly candidate: AiMissionCandidate;
  readonly searchId: string;
}

/**
 * Returns the mission that can begin now. Returns null when the search goes on later, or when the aircraft has to be ferried to
 * the mission's departure first.
 */
export const resolveAiSearch = async (search: SearchSurroundings): Promise<FoundMission | null> => {
  const { command, cancelled } = search;
  const begun = await command({ action: 'begin' });
  if (!begun.ok && begun.code === 'AI_SEARCH_LOCATION_CHANGED' && begun.plan && !cancelled()) {
    // Cancels the search if the aircraft has been moved meanwhile. Otherwise the crew could never fly again.
    await command({ action: 'cancel', searchId: begun.plan.id });
  }
  if (!begun.ok || !begun.plan || cancelled()) return null;
  const { id: searchId, origin, candidate: known, phase } = begun.plan;
  const isCurrent = async (): Promise<boolean> => !cancelled() && (await command({ action: 'check', searchId })).ok;

  const follow = async (plan: AiSearchPlan): Promise<FoundMission | null> => {
    const { candidate } = plan;
    if (!candidate) return null;
    const isThere = plan.phase === 'ready' || (plan.phase === 'candidate' && candidate.departure === plan.origin);
    if (isThere) return { candidate, searchId: plan.id };
    if (plan.phase === 'candidate' || plan.phase === 'ferry') await search.ferry({ ...plan, candidate });
    return null;
  };
  if (known) return (await isCurrent()) ? follow(begun.plan) : null;
  if (phase !== 'searching') return null;
  search.onSearchStarted?.();

  // Within one search, the simulator is asked only once about each airport, even if it gave no answer.
  const outcomes = new Map<string, Promise<RunwayCheckResult>>();
  const mayLand = async (icao: string): Promise<boolean> => {
    const outcome = outcomes.get(icao) ?? search.verify(icao);
    outcomes.set(icao, outcome);
    return (await outcome) !== 'invalid' && isCurrent();
  };
  const examine = async (icao: string): Promise<AiMissionCandidate | null> => {
    if (!(await isCurrent())) return null;
    const roll = await command({ action: 'roll', searchId, icao });
    if (!roll.ok || !roll.plan?.rolls[icao.toUpperCase()] || cancelled()) return null;
    const candidate = await search.generate(icao, mayLand);
    return candidate && (await mayLand(icao)) && (await mayLand(candidate.arrival)) ? candidate : null;
  };

  let found = await examine(origin);
  if (!found) {
    for await (const icao of search.airports()) {
      if (!(await isCurrent())) return null;
      found = await examine(icao);
      if (found) break;
    }
  }
  if (!(await isCurrent())) return null;
  if (!found) {
    if ((await command({ action: 'wait', searchId })).ok && !cancelled()) search.onSearchWaiting?.();
    return null;
  }
  const selected = await command({ action: 'select', searchId, candidate: found });
  return selected.ok && selected.plan && (await isCurrent()) ? follow(selected.plan) : null;
};

/** Returns the codes of the allowed airports, the nearest first. */
export const orderAiSearchAirports = <Airport extends Position & { readonly icao: string }>(
  origin: Position & { readonly icao: string },
  airports: readonly Airport[],
  allowed: (airport: Airport, distanceNm: number) => boolean,
): string[] => {
  const distances = new Map<string, number>();
  for (const airport of airports) {
    const distanceNm = haversineNm(origin.lat, origin.lon, airport.lat, airport.lon);
    if (airport.icao === origin.icao || !Number.isFinite(distanceNm) || !allowed(airport, distanceNm)) continue;
    distances.set(airport.icao, distanceNm);
  }
  return [...distances].sort(([a, near], [b, far]) => near - far || a.localeCompare(b)).map(([icao]) => icao);
};
