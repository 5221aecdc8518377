/** Checks whether the player's own mission allows a call that decides who flies which aircraft. */
import type { Database } from 'better-sqlite3';
import { assertMissionCrewMutationAllowed } from '../save/crewLock.ts';
import { readMissionCrewSnapshot } from '../save/crewSnapshotInMission.ts';
import { markStoredMissionCrewSyncRequired, readStoredMissionCrewState } from '../save/storedMission.ts';
import { workerCrewMutationIds } from './aircraftAndStaffOfCrewChange.ts';
import type { MutationName } from './serverCalls.ts';

/** Throws the code of the refusal if the mission doesn't allow the call. */
export const checkCrewMutation = (db: Database, name: MutationName, body: unknown): void =>
  assertMissionCrewMutationAllowed(db, workerCrewMutationIds(db, name, body), name === 'aiMissionStart');

/**
 * Notes in the save that the crew of the player's mission is uncertain, because a crew change is about to be sent. Returns
 * whether the crew was certain until now.
 */
export const markCrewUnconfirmedByServer = (db: Database): boolean => {
  const crewState = () => readMissionCrewSnapshot(readStoredMissionCrewState(db).mission)?.state;
  const before = crewState();
  markStoredMissionCrewSyncRequired(db);
  return before === 'CONFIRMED' && crewState() === 'SYNC_REQUIRED';
};
