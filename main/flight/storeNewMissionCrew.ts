/** Stores which pilots fly a new mission, or notes that this has to be determined later. */
import type { Database } from 'better-sqlite3';
import type { AuthorityPhase } from '../../rules/records/server/connection.ts';
import { reconcileStoredMissionCrew } from '../mirror/playerMissionCrew.ts';
import { markStoredMissionCrewSyncRequired } from '../save/storedMission.ts';
import { isCrewRosterMutationPath } from '../serverLink/serverCalls.ts';

export interface NewMissionCrewServices {
  /** Returns the requests of the account that the server hasn't answered. */
  readonly accountRequests: () => readonly { readonly endpoint: string }[];
  readonly crewRosterRequestsInFlight: () => number;
  readonly authorityStatus: () => { readonly phase: AuthorityPhase };
  readonly hasProjectionFailure: () => boolean;
}

/** To be called within the transaction that stores the mission. If the staff might still change, the crew is determined later. */
export const confirmNewStoredMissionCrew = (db: Database, services: NewMissionCrewServices): void => {
  const isRosterKnown =
    services.crewRosterRequestsInFlight() === 0 &&
    services.authorityStatus().phase === 'READY' &&
    !services.hasProjectionFailure() &&
    !services.accountRequests().some(({ endpoint }) => isCrewRosterMutationPath(endpoint));
  if (isRosterKnown) reconcileStoredMissionCrew(db);
  else markStoredMissionCrewSyncRequired(db);
};
