/** Connects the parts that keep the save in agreement with the account and the server, including the missions of hired crews. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import { type AircraftToHubMoverServices, createAircraftToHubMover } from '../autonomous/aircraftToHubMover.ts';
import { type CrewMissionCallServices, createCrewMissionCallHandlers } from '../autonomous/crewMissionCalls.ts';
import {
  type CrewMissionReconciliationServices,
  createCrewMissionReconciliation,
} from '../autonomous/crewMissionReconciliation.ts';
import { type CrewMissionStarterServices, createCrewMissionStarter } from '../autonomous/crewMissionStarter.ts';
import { type CrewProgressSyncServices, createCrewProgressSync } from '../autonomous/crewProgressSync.ts';
import { createEarningsCollector, type EarningsCollectorServices } from '../autonomous/earningsCollector.ts';
import { joinIntoOneObject } from '../joinIntoOneObject.ts';
import type { AuthorityState } from '../mirror/authorityStateMachine.ts';
import { type AssignmentSyncServices, createAssignmentSync } from '../staff/assignmentSync.ts';
import { type AccountSaveSwitcherServices, createAccountSaveSwitcher } from './accountSaveSwitcher.ts';
import { createMaintenanceReconcilePlan, type MaintenanceReconcileServices } from './aircraftEnteringOrLeavingMaintenance.ts';
import { createLostRowRecovery, type LostRowRecoveryServices } from './lostRowRecovery.ts';
import { createSaveSynchroniser, type SaveSynchroniserServices } from './saveSynchroniser.ts';
import { createServerStateWriter, type ServerStateWriterServices } from './writeServerStateIntoSave.ts';

/** The services that `connectSyncParts` doesn't need from outside, because its parts provide them for each other. */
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
  AccountSaveSwitcherServices &
    CrewMissionReconciliationServices &
    AssignmentSyncServices &
    SaveSynchroniserServices &
    EarningsCollectorServices &
    ServerStateWriterServices &
    AircraftToHubMoverServices &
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

export const connectSyncParts = (services: SyncServices) => {
  const serverStateWriter = createServerStateWriter(services);
  const starts = createCrewMissionStarter({ ...services, runAiReconcile: () => reconcileAlone() });
  const reconciliation = createCrewMissionReconciliation({ ...services, starts });
  const aircraftToHubMover = createAircraftToHubMover(services);
  const progress = createCrewProgressSync(services);
  const parts = joinIntoOneObject(
    services,
    serverStateWriter,
    starts,
    reconciliation,
    aircraftToHubMover,
    progress,
    createLostRowRecovery(services),
  );
  const syncAssignments = createAssignmentSync(services);
  const sync = createSaveSynchroniser({ ...parts, syncAssignments });
  const earningsCollector = createEarningsCollector(parts);
  const reconcileAlone = () => reconciliation.runAiReconcile(sync.takeOverState);

  const handlers: Pick<PageCallHandlers, Channel> = {
    ...createAccountSaveSwitcher({ ...parts, ...sync }).handlers,
    ...sync.handlers,
    ...progress.handlers,
    ...createCrewMissionCallHandlers(parts),
    'v1:employee-sync-assignments': syncAssignments,
    'v1:maintenance-reconcile-plan': createMaintenanceReconcilePlan(parts),
    'v1:ai-start': starts.startAiDispatch,
    'v1:ai-collect': (sessionId, claimedSec) => earningsCollector.collect(sessionId, claimedSec),
    'v1:ai-reconcile-plan': async () => {
      const planned = await reconciliation.buildAiReconcilePlan();
      return planned.ok ? { ok: true, plan: planned.plan } : { ok: false, code: planned.code };
    },
    'v1:ai-reconcile': async () => {
      const reconciled = await reconcileAlone();
      if (reconciled.ok && services.authorityStatus().phase === 'READY') {
        await aircraftToHubMover.resumeCompletedAiHubMoveReservations();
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
      await aircraftToHubMover.retryPendingAiHubMoves();
      await earningsCollector.retryPendingCollections();
    },
    handlers,
  };
};
