/** While the player brings an aircraft home, its crew's search for a mission rests. */
import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import { isAiSearchInterruptible } from '../../rules/autonomous/aiSearch.ts';
import { readAiSearch, writeAiSearch } from '../mirror/searchPlans.ts';

/** Gives the name under which the search rests; null when there is none that could be stopped. */
export const suspendAiSearchForHub = (db: Database, aircraftId: number, hubDestination: string): string | null => {
  const plan = readAiSearch(db, aircraftId);
  if (!plan || !isAiSearchInterruptible(plan)) return null;
  const id = randomUUID();
  writeAiSearch(db, aircraftId, { ...plan, id, phase: 'hub_move', hubDestination });
  return id;
};

/** The aircraft stays where it is after all. Another search than the one that rested under this name is left alone. */
export const restoreAiSearchAfterHubFailure = (db: Database, aircraftId: number, suspendedId: string): void => {
  const plan = readAiSearch(db, aircraftId);
  if (plan?.id === suspendedId && plan.phase === 'hub_move') writeAiSearch(db, aircraftId, { ...plan, phase: 'waiting' });
};
