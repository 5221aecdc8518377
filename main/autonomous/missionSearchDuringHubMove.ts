/** Pauses a crew's search for a mission while the player moves its aircraft to the hub. */
import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import { isAiSearchInterruptible } from '../../rules/autonomous/missionSearchAndFerryToStart.ts';
import { readAiSearch, writeAiSearch } from '../mirror/missionSearchStateOfCrew.ts';

/** Pauses the search, and returns its new id. Returns null when there is no search that could be paused. */
export const suspendAiSearchForHub = (db: Database, aircraftId: number, hubDestination: string): string | null => {
  const plan = readAiSearch(db, aircraftId);
  if (!plan || !isAiSearchInterruptible(plan)) return null;
  const id = randomUUID();
  writeAiSearch(db, aircraftId, { ...plan, id, phase: 'hub_move', hubDestination });
  return id;
};

/** Lets the paused search go on after the aircraft's move to the hub has failed, unless another search has replaced it. */
export const restoreAiSearchAfterHubFailure = (db: Database, aircraftId: number, suspendedId: string): void => {
  const plan = readAiSearch(db, aircraftId);
  if (plan?.id === suspendedId && plan.phase === 'hub_move') writeAiSearch(db, aircraftId, { ...plan, phase: 'waiting' });
};
