/** The crew of a mission that has just been stored. */
import type { Database } from 'better-sqlite3';
import type { AuthorityPhase } from '../../rules/records/server/connection.ts';
import { reconcileStoredMissionCrew } from '../mirror/confirmCrew.ts';
import { markStoredMissionCrewSyncRequired } from '../save/storedMission.ts';
import { isCrewRosterMutationPath } from '../serverLink/serverCalls.ts';

export interface NewMissionCrewServices {
  /** Those of the account that the server hasn't answered. */
  readonly accountRequests: () => readonly { readonly endpoint: string }[];
  readonly crewRosterRequestsInFlight: () => number;
  readonly authorityStatus: () => { readonly phase: AuthorityPhase };
  readonly hasProjectionFailure: () => boolean;
}

/** Within the transaction that stores it. While the staff may still change, the crew has to be confirmed later. */
export const confirmNewStoredMissionCrew = (db: Database, services: NewMissionCrewServices): void => {
  const isRosterKnown =
    services.crewRosterRequestsInFlight() === 0 &&
    services.authorityStatus().phase === 'READY' &&
    !services.hasProjectionFailure() &&
    !services.accountRequests().some(({ endpoint }) => isCrewRosterMutationPath(endpoint));
  if (isRosterKnown) reconcileStoredMissionCrew(db);
  else markStoredMissionCrewSyncRequired(db);
};
