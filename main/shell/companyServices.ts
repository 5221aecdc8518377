/** Creates the services for the company, such as market and fleet, and those that keep the save in agreement with the server. */
import { createCrewMissionHandlers } from '../autonomous/handlers.ts';
import { createCompanyHandlers } from '../company/handlers.ts';
import { createFleetHandlers } from '../fleet/handlers.ts';
import { createMissionHandlers } from '../flight/handlers.ts';
import { joinIntoOneObject } from '../joinIntoOneObject.ts';
import { createMarketHandlers } from '../market/handlers.ts';
import { isStoredCrewUnconfirmed } from '../mirror/playerMissionCrew.ts';
import { createSaveHandlers } from '../save/handlers.ts';
import { createOperationRetrier } from '../serverLink/retryPendingOperations.ts';
import { createStaffHandlers } from '../staff/handlers.ts';
import { createSyncHandlers } from '../sync/handlers.ts';
import type { ConnectionServices } from './connectionServices.ts';
import type { LocalServices, ServiceSurroundings } from './localServices.ts';

export type CompanyServices = ReturnType<typeof createCompanyServices>;

export const createCompanyServices = (
  { desktop, getShutdownCoordinator }: ServiceSurroundings,
  { shared, databaseFiles, ownership, lastReconciledAccount, missionCrewCoordinator, aircraftRecognition }: LocalServices,
  { signIn, authority, gameServer, mirror, serverShutdown, flightSettlement, cloud }: ConnectionServices,
) => {
  const { mailbox, save } = shared;
  const market = createMarketHandlers({ shared, gameServer, mirror });
  const fleet = createFleetHandlers({ shared, ownership, authority, gameServer, mirror });
  const staff = createStaffHandlers({ shared, gameServer, mirror });
  const company = createCompanyHandlers({
    shared,
    databaseFiles,
    ownership,
    gameServer,
    mirror,
    cloud,
    importAircraft: market.handlers['v1:aircraft-import'],
    importEmployees: staff.handlers['v1:employee-import'],
  });
  const missions = createMissionHandlers({
    desktop,
    shared,
    ownership,
    missionCrewCoordinator,
    aircraftRecognition,
    authority,
    gameServer,
    mirror,
    serverShutdown,
  });

  // The next three services call each other, so their arrow functions must not be called before all three exist.
  const crewMissions = createCrewMissionHandlers({
    shared,
    ownership,
    signIn,
    authority,
    gameServer,
    mirror,
    isShuttingDown: () => getShutdownCoordinator().phase !== 'idle',
    takeOverState: () => sync.takeOverState(),
  });
  const sync = createSyncHandlers({
    shared,
    databaseFiles,
    ownership,
    lastReconciledAccount,
    missionCrewCoordinator,
    authority,
    gameServer,
    mirror,
    cloud,
    crewMissions,
    resetCanonicalSave: company.resetCanonicalSave,
    syncAssignments: staff.handlers['v1:employee-sync-assignments'],
    retryPendingOperations: () => {
      gameServer.onPageReady();
      return retryPendingOperations();
    },
  });
  const retryPendingOperations = createOperationRetrier({
    ...shared,
    ...gameServer,
    ...authority,
    getGameStateDb: save.getGameStateDb,
    notifyEmailAdded: mailbox.notifyEmailAdded,
    mendSave: async () => gameServer.hasProjectionFailure() && sync.takeOverState(),
    retryJournal: async () => {
      await gameServer.collectLateAnswers();
      await crewMissions.retryCrewRequests();
      await fleet.retryFerries();
      gameServer.remindOfNextSteps();
      // The player can't depart until it is confirmed which pilots are in the mission's crew. Reading the staff from the server
      // again confirms that.
      if (isStoredCrewUnconfirmed(save.getGameStateDb())) await sync.handlers['v1:employee-mirror-sync']();
    },
    retrySenders: joinIntoOneObject(
      missions.retrySenders,
      market.retrySenders,
      fleet.retrySenders,
      flightSettlement.retrySenders,
    ),
  });

  const handlers = joinIntoOneObject(
    createSaveHandlers({
      ...shared,
      ...ownership,
      ...lastReconciledAccount,
      ...mirror,
      missionCrewCoordinator,
      japaneseName: mailbox.emailEmployeeJapaneseName,
    }),
    market.handlers,
    fleet.handlers,
    staff.handlers,
    company.handlers,
    missions.handlers,
    crewMissions.handlers,
    sync.handlers,
  );
  return { handlers, crewMissions, retryPendingOperations };
};
