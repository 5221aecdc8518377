/** What the player's own mission says to a call that decides who flies which aircraft. */
import type { Database } from 'better-sqlite3';
import { assertMissionCrewMutationAllowed } from '../save/crewLock.ts';
import { readMissionCrewSnapshot } from '../save/crewSnapshot.ts';
import { markStoredMissionCrewSyncRequired, readStoredMissionCrewState } from '../save/storedMission.ts';
import { workerCrewMutationIds } from './crewMutationIds.ts';
import type { MutationName } from './serverCalls.ts';

/** Raises the code of the refusal. */
export const checkCrewMutation = (db: Database, name: MutationName, body: unknown): void =>
  assertMissionCrewMutationAllowed(db, workerCrewMutationIds(db, name, body), name === 'aiMissionStart');

/** Until the server has answered, the stored crew counts as unconfirmed. True when it had been confirmed before. */
export const suspendStoredCrew = (db: Database): boolean => {
  const crewState = () => readMissionCrewSnapshot(readStoredMissionCrewState(db).mission)?.state;
  const before = crewState();
  markStoredMissionCrewSyncRequired(db);
  return before === 'CONFIRMED' && crewState() === 'SYNC_REQUIRED';
};
