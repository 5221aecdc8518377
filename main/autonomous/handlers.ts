/** Creates the services for the missions that hired crews fly without the player, and answers the page's calls about them. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import { joinIntoOneObject } from '../joinIntoOneObject.ts';
import type { AuthorityState } from '../mirror/authorityStateMachine.ts';
import type { Mirror } from '../mirror/mirror.ts';
import type { AccountSaveOwnership } from '../save/accountSaveOwnership.ts';
import type { GameServerClient } from '../serverLink/gameServerClient.ts';
import type { SignIn } from '../serverLink/signIn/signIn.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { createAircraftToHubMover } from './aircraftToHubMover.ts';
import { createCrewMissionCallHandlers } from './crewMissionCalls.ts';
import { createCrewMissionReconciliation } from './crewMissionReconciliation.ts';
import { createCrewMissionStarter } from './crewMissionStarter.ts';
import { createCrewProgressSync } from './crewProgressSync.ts';
import { createEarningsCollector } from './earningsCollector.ts';
import { createSavedCrewMissionHandlers } from './savedCrewMissions.ts';

interface CrewMissionServices {
  readonly shared: SharedServices;
  readonly ownership: AccountSaveOwnership;
  readonly signIn: SignIn;
  readonly authority: AuthorityState;
  readonly gameServer: GameServerClient;
  readonly mirror: Mirror;
  readonly isShuttingDown: () => boolean;
  /** Writes the server's whole state into the save. */
  readonly takeOverState: () => Promise<V1Result>;
}

export type CrewMissions = ReturnType<typeof createCrewMissionHandlers>;

export const createCrewMissionHandlers = (services: CrewMissionServices) => {
  const { shared, ownership, signIn, authority, gameServer, mirror, isShuttingDown, takeOverState } = services;
  const starts = createCrewMissionStarter({
    ...shared,
    ...gameServer,
    ...mirror,
    ownership,
    runAiReconcile: () => reconcileAlone(),
  });
  const reconciliation = createCrewMissionReconciliation({ ...shared, ...gameServer, ...mirror, starts });
  const aircraftToHubMover = createAircraftToHubMover({ ...shared, ...gameServer, ...mirror });
  const earningsCollector = createEarningsCollector({ ...shared, ...gameServer, ...mirror, ...aircraftToHubMover });
  const progress = createCrewProgressSync({ ...shared, ...signIn, ...gameServer, ownership, isShuttingDown });
  const reconcileAlone = () => reconciliation.runAiReconcile(takeOverState);

  const handlers = {
    ...progress.handlers,
    ...createCrewMissionCallHandlers({ ...shared, ...authority, ...gameServer, ...mirror, ownership }),
    ...createSavedCrewMissionHandlers(shared),
    'v1:ai-start': starts.startAiDispatch,
    'v1:ai-collect': (sessionId, claimedSec) => earningsCollector.collect(sessionId, claimedSec),
    'v1:ai-reconcile-plan': async () => {
      const planned = await reconciliation.buildAiReconcilePlan();
      return planned.ok ? { ok: true, plan: planned.plan } : { ok: false, code: planned.code };
    },
    'v1:ai-reconcile': async () => {
      const reconciled = await reconcileAlone();
      if (reconciled.ok && authority.authorityStatus().phase === 'READY') {
        await aircraftToHubMover.resumeCompletedAiHubMoveReservations();
      }
      return reconciled;
    },
  } satisfies Partial<PageCallHandlers>;
  return {
    ...joinIntoOneObject(starts, reconciliation, aircraftToHubMover, progress),
    /** Repeats open requests for hired crews: to start a mission, to fly back to the hub, and to collect the pay. */
    retryCrewRequests: async (): Promise<void> => {
      // Until the start is answered, the player can neither stop the crew nor use the aircraft.
      if (starts.hasUnansweredAiStart()) await reconcileAlone();
      await aircraftToHubMover.retryPendingAiHubMoves();
      await earningsCollector.retryPendingCollections();
    },
    handlers,
  };
};
