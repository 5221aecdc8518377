/** Connects the parts that keep the save in agreement with the account and the server, including the missions of hired crews. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import { type CrewMissionCallServices, createCrewMissionCallHandlers } from '../autonomous/crewMissionCalls.ts';
import {
  type CrewMissionReconciliationServices,
  createCrewMissionReconciliation,
} from '../autonomous/crewMissionReconciliation.ts';
import { type CrewMissionStarterServices, createCrewMissionStarter } from '../autonomous/crewMissionStarter.ts';
import { type CrewProgressSyncServices, createCrewProgressSync } from '../autonomous/crewProgressSync.ts';
import { createEarningsCollector, type EarningsCollectorServices } from '../autonomous/earningsCollector.ts';
import { createHubReturns, type HubReturnServices } from '../autonomous/hubReturns.ts';
import { joinServices } from '../joinServices.ts';
import type { AuthorityState } from '../mirror/authorityStateMachine.ts';
import { type AssignmentSyncServices, createAssignmentSync } from '../staff/assignmentSync.ts';
import { type AccountReconcileServices, createAccountReconcile } from './accountReconcile.ts';
import { createMaintenanceReconcilePlan, type MaintenanceReconcileServices } from './aircraftWorkshopPlan.ts';
import { type AuthoritySyncServices, createAuthoritySync } from './authoritySync.ts';
import { createLostRowRecovery, type LostRowRecoveryServices } from './lostRowRecovery.ts';
import { createServerStateWriter, type ServerStateWriterServices } from './writeServerStateIntoSave.ts';

/** The services that `createSync` doesn't need from outside, because its parts provide them for each other. */
type OwnServices =
  | 'starts'
  | 'runAiReconcile'
  | 'applyServerSync'
  | 'fetchLostRows'
  | 'releaseUnsentAiDispatchesAfterBootstrap'
  | 'resumeCompletedAiHubMoveReservations'
  | 'rebaseAiSessionsOnce'
  | 'markRecoveryMode'
  | 'syncAssignments';

type SyncServices = Omit<
  AccountReconcileServices &
    CrewMissionReconciliationServices &
    AssignmentSyncServices &
    AuthoritySyncServices &
    EarningsCollectorServices &
    ServerStateWriterServices &
    HubReturnServices &
    LostRowRecoveryServices &
    MaintenanceReconcileServices &
    CrewMissionCallServices &
    CrewProgressSyncServices &
    CrewMissionStarterServices,
  OwnServices
> &
  AuthorityState;

type Channel =
  | 'auth:reconcile-account'
  | 'v1:check-existing-server-save'
  | 'v1:authority-status'
  | 'v1:authority-sync'
  | 'v1:authority-logout'
  | 'v1:mark-recovery-mode'
  | 'v1:employee-sync-assignments'
  | 'v1:maintenance-reconcile-plan'
  | keyof ReturnType<typeof createCrewMissionCallHandlers>
  | 'v1:ai-start'
  | 'v1:ai-collect'
  | 'v1:ai-commit-progress'
  | 'v1:ai-runtime-gate'
  | 'v1:ai-reconcile-plan'
  | 'v1:ai-reconcile';

export const createSync = (services: SyncServices) => {
  const snapshot = createServerStateWriter(services);
  const starts = createCrewMissionStarter({ ...services, runAiReconcile: () => reconcileAlone() });
  const reconciliation = createCrewMissionReconciliation({ ...services, starts });
  const hubReturns = createHubReturns(services);
  const progress = createCrewProgressSync(services);
  const parts = joinServices(services, snapshot, starts, reconciliation, hubReturns, progress, createLostRowRecovery(services));
  const syncAssignments = createAssignmentSync(services);
  const sync = createAuthoritySync({ ...parts, syncAssignments });
  const collection = createEarningsCollector(parts);
  const reconcileAlone = () => reconciliation.runAiReconcile(sync.takeOverState);

  const handlers: Pick<PageCallHandlers, Channel> = {
    ...createAccountReconcile({ ...parts, ...sync }).handlers,
    ...sync.handlers,
    ...progress.handlers,
    ...createCrewMissionCallHandlers(parts),
    'v1:employee-sync-assignments': syncAssignments,
    'v1:maintenance-reconcile-plan': createMaintenanceReconcilePlan(parts),
    'v1:ai-start': starts.startAiDispatch,
    'v1:ai-collect': (sessionId, claimedSec) => collection.collect(sessionId, claimedSec),
    'v1:ai-reconcile-plan': async () => {
      const planned = await reconciliation.buildAiReconcilePlan();
      return planned.ok ? { ok: true, plan: planned.plan } : { ok: false, code: planned.code };
    },
    'v1:ai-reconcile': async () => {
      const reconciled = await reconcileAlone();
      if (reconciled.ok && services.authorityStatus().phase === 'READY') {
        await hubReturns.resumeCompletedAiHubMoveReservations();
      }
      return reconciled;
    },
  };
  return {
    takeOverState: sync.takeOverState,
    rebaseAiSessionsOnce: progress.rebaseAiSessionsOnce,
    stopCheckpoints: progress.stopCheckpoints,
    saveAiSnapshots: progress.saveAiSnapshots,
    /** Repeats open requests for hired crews: those for the flight back to the hub, and those for the pay. */
    retryCrewRequests: async (): Promise<void> => {
      await hubReturns.retryPendingAiHubMoves();
      await collection.retryPendingCollections();
    },
    handlers,
  };
};
