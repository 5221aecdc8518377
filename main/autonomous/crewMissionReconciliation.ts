/** Asks the server which missions the hired crews are flying, and updates the missions in the save accordingly. */
import type { AiReconcilePlan, CrewMissionsReconciledWithServer } from '../../bridge/v1/autonomous.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { ServerCrewMission } from '../../rules/records/server/autonomousCalls.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import { planAiReconcile } from '../mirror/compareCrewMissionsWithServer.ts';
import { readAircraftLocalIds, readEmployeeLocalIds } from '../mirror/localIdsOfAircraftAndStaff.ts';
import { localAircraftMaintenanceOverdue } from '../mirror/maintenanceOverdue.ts';
import type { Mirror } from '../mirror/mirror.ts';
import { reconcileAiSearchPlans } from '../mirror/missionSearchStateOfCrew.ts';
import { readServerDataNotOlderThanSave } from '../mirror/readServerDataNotOlderThanSave.ts';
import { applyAiReconcile } from '../mirror/reconcileAiMissions.ts';
import { ensureAiWaitEmail } from '../save/mailbox/crewWaitsAfterMissionMail.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import type { CrewMissionStarter } from './crewMissionStarter.ts';

interface CrewMissionReconciliationServices
  extends Pick<
      Mirror,
      'movementCommitVersion' | 'raiseMovementCommitVersion' | 'publishMovementProjection' | 'hasPendingAiSearchMutation'
    >,
    Pick<SharedServices, 'save' | 'reference' | 'mailbox' | 'requestContext' | 'diagnostics' | 'clock'> {
  readonly v1Caller: Pick<V1Caller, 'get'>;
  readonly starts: Pick<CrewMissionStarter, 'recoverPendingAiStarts' | 'releaseConfirmedAiDispatch'>;
}

type Failure = { readonly ok: false; readonly code: string; readonly retryable: boolean };
type Planned = {
  readonly ok: true;
  readonly plan: AiReconcilePlan;
  readonly sessions: readonly ServerCrewMission[];
};

export type CrewMissionReconciliation = ReturnType<typeof createCrewMissionReconciliation>;

export const createCrewMissionReconciliation = (services: CrewMissionReconciliationServices) => {
  const { save, mailbox, requestContext, starts } = services;
  const failure = (code: string, retryable = true): Failure => ({ ok: false, code, retryable });

  const buildAiReconcilePlan = async (): Promise<Planned | Failure> => {
    const read = () => services.v1Caller.get('aiMissionList');
    const list = await readServerDataNotOlderThanSave(services, requestContext, read, 'STALE_AI_SNAPSHOT');
    if (!list.ok) return failure(list.code, list.retryable);
    const { sessions } = list.data;
    // An answer without a list must not count as an empty list, which would end every mission.
    if (!Array.isArray(sessions)) return failure('MALFORMED_RESPONSE');
    const db = save.getGameStateDb();
    const rows = db.prepare<[], AiMissionRow>('SELECT * FROM ai_missions').all();
    const ids = { aircraft: readAircraftLocalIds(db), employees: readEmployeeLocalIds(db) };
    return { ok: true, sessions, plan: planAiReconcile(rows, sessions, ids) };
  };

  const reconcileAiWithWaitMail = ({ plan, sessions }: Planned): CrewMissionsReconciledWithServer => {
    const db = save.getGameStateDb();
    let hasMail = false;
    const apply = db.transaction(() => {
      const summary = applyAiReconcile(db, plan, sessions, new Date(services.clock.serverNow()).toISOString(), {
        maintenanceOverdue: (aircraft) => localAircraftMaintenanceOverdue(db, services.reference, aircraft),
        onWaitAfterMission: (aircraftId, sessionId) => {
          if (ensureAiWaitEmail(db, aircraftId, sessionId, mailbox.emailEmployeeJapaneseName)) hasMail = true;
        },
      });
      reconcileAiSearchPlans(db, services.hasPendingAiSearchMutation);
      return summary;
    });
    const { captureMissionDiagnosticState } = services.diagnostics;
    captureMissionDiagnosticState();
    const summary = apply.immediate();
    captureMissionDiagnosticState();
    services.raiseMovementCommitVersion();
    services.publishMovementProjection();
    if (hasMail) mailbox.notifyEmailAdded();
    return summary;
  };

  /**
   * Updates the save's missions from the server's list. Never rejects because of the server or network. If code that
   * `missionCrewCoordinator` runs awaited this function, each would wait for the other. `takeOverState` updates the rest of the
   * save, since the list contains no positions. Omit `takeOverState` only if it has just run.
   */
  const runAiReconcile = async (
    takeOverState?: () => Promise<V1Result>,
  ): Promise<{ readonly ok: true; readonly summary: CrewMissionsReconciledWithServer } | Failure> => {
    const recovered = await starts.recoverPendingAiStarts();
    if (!recovered.ok) return recovered;
    let planned = await buildAiReconcilePlan();
    if (planned.ok && takeOverState && planned.plan.completed.length + planned.plan.cleanup.length > 0) {
      const state = await takeOverState();
      if (!state.ok) return failure(state.code, state.retryable);
      planned = await buildAiReconcilePlan();
    }
    if (!planned.ok) return planned;
    try {
      const summary = reconcileAiWithWaitMail(planned);
      for (const { id, countdown } of recovered.busy) starts.releaseConfirmedAiDispatch(id, countdown);
      return { ok: true, summary };
    } catch (error) {
      console.error('[ai:reconcile]', error);
      return failure('RECONCILE_WRITE_FAILED');
    }
  };

  return { buildAiReconcilePlan, runAiReconcile };
};
