/** Creates the services that keep the save in agreement with the server, and answers the page's calls about them. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { ReferenceFiles } from '../../reference/databases.ts';
import type { CrewMissions } from '../autonomous/handlers.ts';
import type { SaveReset } from '../company/resetSave.ts';
import { joinIntoOneObject } from '../joinIntoOneObject.ts';
import type { AuthorityState } from '../mirror/authorityStateMachine.ts';
import type { Mirror } from '../mirror/mirror.ts';
import type { AccountSaveOwnership, LastReconciledAccountTracker } from '../save/accountSaveOwnership.ts';
import type { CrewChangeQueue } from '../save/crewChangeQueue.ts';
import type { SaveDatabaseAccess } from '../save/saveDatabaseAccess.ts';
import type { CloudBackupServices } from '../serverLink/cloud/cloudBackupServices.ts';
import type { GameServerClient } from '../serverLink/gameServerClient.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { createAccountSaveSwitcher } from './accountSaveSwitcher.ts';
import { createMaintenanceReconcilePlan } from './aircraftEnteringOrLeavingMaintenance.ts';
import { createLostRowRecovery } from './lostRowRecovery.ts';
import { createMoneyUpdateFromServer } from './moneyUpdateFromServer.ts';
import { createSaveSynchroniser } from './saveSynchroniser.ts';
import { createStaffUpdateFromServer } from './staffUpdateFromServer.ts';
import { createServerStateWriter } from './writeServerStateIntoSave.ts';

/**
 * What the rest of the program must have created before synchronisation can be set up. The
 * services below receive these same objects, so they work on one save, one authority state and one
 * mirror.
 */
interface SyncServices extends Pick<SaveReset, 'resetCanonicalSave'> {
  readonly shared: SharedServices & { readonly save: SaveDatabaseAccess };
  readonly databaseFiles: ReferenceFiles;
  readonly ownership: AccountSaveOwnership;
  readonly lastReconciledAccount: LastReconciledAccountTracker;
  readonly missionCrewCoordinator: CrewChangeQueue;
  readonly authority: AuthorityState;
  readonly gameServer: GameServerClient;
  readonly mirror: Mirror;
  readonly cloud: CloudBackupServices;
  readonly crewMissions: CrewMissions;
  /**
   * The page's own handler for crew assignments, which the synchroniser calls directly.
   */
  readonly syncAssignments: PageCallHandlers['v1:employee-sync-assignments'];
  readonly retryPendingOperations: () => Promise<void>;
}

export const createSyncHandlers = (services: SyncServices) => {
  const { shared, ownership, missionCrewCoordinator, authority, gameServer, mirror, cloud, crewMissions } = services;
  // Created once and passed to both the synchroniser and the account switcher, so that the two
  // write server state and recover rows through the same functions.
  const parts = joinIntoOneObject(
    createServerStateWriter({ ...shared, ...authority, ...mirror }),
    createLostRowRecovery({ ...shared, ...cloud }),
    crewMissions,
  );
  // Must exist before the account switcher, which receives its functions. In these spreads a later
  // object wins if two share a name.
  const sync = createSaveSynchroniser({
    ...shared,
    ...authority,
    ...gameServer,
    ...mirror,
    ...parts,
    ownership,
    missionCrewCoordinator,
    syncAssignments: services.syncAssignments,
    retryPendingOperations: services.retryPendingOperations,
  });
  // Gets the reference files, the tracker of the last reconciled account and the function that
  // resets the save, none of which is passed by name to the synchroniser.
  const accountSaveSwitcher = createAccountSaveSwitcher({
    ...shared,
    ...services.databaseFiles,
    ...services.lastReconciledAccount,
    ...authority,
    ...gameServer,
    ...mirror,
    ...cloud,
    ...parts,
    ...sync,
    ownership,
    resetCanonicalSave: services.resetCanonicalSave,
  });

  // The channels written out here come after the two spreads and would replace a handler of the
  // same name from them. `satisfies` checks each handler against its channel but keeps the exact
  // set of keys for the caller.
  const handlers = {
    ...accountSaveSwitcher.handlers,
    ...sync.handlers,
    'v1:sync': createMoneyUpdateFromServer({ ...shared, ...authority, ...gameServer, ...mirror }),
    'v1:employee-mirror-sync': createStaffUpdateFromServer({ ...shared, ...gameServer, ...mirror, missionCrewCoordinator }),
    'v1:maintenance-reconcile-plan': createMaintenanceReconcilePlan({ ...shared, ...gameServer, ...mirror }),
    'v1:movement-projection': mirror.currentMovementProjection,
    'v1:movement-projection-read': mirror.currentMovementProjection,
  } satisfies Partial<PageCallHandlers>;
  // `takeOverState` isn't a page call, so it is returned beside the handlers.
  return { takeOverState: sync.takeOverState, handlers };
};
