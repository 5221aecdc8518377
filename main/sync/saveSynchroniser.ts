/** Brings the save in line with the server: the company, the missions of hired crews, and their progress. */
import type { Database } from 'better-sqlite3';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { CompanyStateOnServer } from '../../rules/records/server/accountCalls.ts';
import type { V1Failure, V1Result } from '../../rules/records/server/callResult.ts';
import type { AuthorityStatus } from '../../rules/records/server/connection.ts';
import type { RequestContext } from '../accountAndSaveOfRequest.ts';
import type { AircraftToHubMover } from '../autonomous/aircraftToHubMover.ts';
import type { CrewMissionReconciliation } from '../autonomous/crewMissionReconciliation.ts';
import type { CrewMissionStarter } from '../autonomous/crewMissionStarter.ts';
import type { AuthorityState } from '../mirror/authorityStateMachine.ts';
import type { MovementProjections } from '../mirror/movementProjection.ts';
import { readServerDataNotOlderThanSave } from '../mirror/readServerDataNotOlderThanSave.ts';
import type { AccountSaveOwnership } from '../save/accountSaveOwnership.ts';
import type { CrewChangeQueue } from '../save/crewChangeQueue.ts';
import { readSaveReadiness } from '../save/isCompanyInSave.ts';
import { createContextSingleFlight } from '../serverLink/concurrentCallDeduplicator.ts';
import type { RequestJournal } from '../serverLink/requestJournal.ts';
import type { V1Caller, V1CallerWithoutAccountCheck } from '../serverLink/v1Caller.ts';
import { impossibleNowFailure, localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import type { LostRowRecovery } from './lostRowRecovery.ts';
import { createSaveToFillFromServer } from './saveToFillFromServer.ts';
import { forgetUnrepeatableRequests } from './staffUpdateFromServer.ts';
import type { ServerStateWriter } from './writeServerStateIntoSave.ts';

interface SaveSynchroniserServices
  extends AuthorityState,
    LostRowRecovery,
    Pick<ServerStateWriter, 'applyServerSync'>,
    Pick<MovementProjections, 'movementCommitVersion' | 'publishMovementProjection'>,
    Pick<V1CallerWithoutAccountCheck, 'clearProjectionFailure' | 'isUnderWay'>,
    Pick<CrewMissionReconciliation, 'runAiReconcile'>,
    Pick<CrewMissionStarter, 'releaseUnsentAiDispatchesAfterBootstrap'>,
    Pick<AircraftToHubMover, 'resumeCompletedAiHubMoveReservations'>,
    Pick<SharedServices, 'save' | 'requestContext' | 'clock'> {
  readonly v1Caller: Pick<V1Caller, 'get'>;
  readonly requestJournal: Pick<RequestJournal, 'pending' | 'complete'>;
  readonly ownership: Pick<AccountSaveOwnership, 'ownsCanonicalSave'>;
  readonly missionCrewCoordinator: CrewChangeQueue;
  readonly rebaseAiSessionsOnce: () => Promise<boolean>;
  readonly retryPendingOperations: () => Promise<void>;
  /** Tells the server who works where. This is only needed after the staff of an old save has been imported. */
  readonly syncAssignments: () => unknown;
  readonly shownRequests: Set<string>;
}

export type SaveSynchroniser = ReturnType<typeof createSaveSynchroniser>;

export const createSaveSynchroniser = (services: SaveSynchroniserServices) => {
  const { save, v1Caller, requestContext, authorityStatus, pushAuthority, enterStage, failStage } = services;
  const inContext = createContextSingleFlight();
  /** Whether a save without a company is filled from the server. If not, the player founds a new company. */
  let recoveryModeActive = false;

  const tryCreateRecoveryShell = async (): Promise<boolean> => {
    const state = await v1Caller.get('stateSync');
    if (!state.ok) throw new Error('AUTHORITY_SYNC_FAILED');
    return createSaveToFillFromServer(save.getGameStateDb(), state.data, services.clock.serverNow());
  };

  /** Reads the server's state, and writes it into the save. Meanwhile, no crew can change. */
  const takeOverState = (context: RequestContext): Promise<V1Result<CompanyStateOnServer>> =>
    services.missionCrewCoordinator.run(async () => {
      const ids = services.requestJournal.pending().map(({ requestId }) => requestId);
      const endedBefore = new Set(ids.filter((requestId) => !services.isUnderWay(requestId)));
      const read = () => v1Caller.get('stateSync');
      const state = await readServerDataNotOlderThanSave(services, requestContext, read, 'STALE_MOVEMENT_SNAPSHOT');
      if (!state.ok) return state;
      if (!state.data.migration?.economy_imported || !state.data.economy) {
        const db = save.getGameStateDb();
        const isGivenUp = isCompanyKnownToServer(db) && state.data.migration?.is_given_up !== false;
        if (!isGivenUp) becomeUnknown(db);
        return impossibleNowFailure(isGivenUp ? 'COMPANY_GIVEN_UP' : 'AUTHORITATIVE_STATE_MISSING');
      }
      enterStage('apply_state');
      try {
        services.applyServerSync(state.data);
        // The save now has all replies that couldn't be written before. Until `clearProjectionFailure` is called, requests for
        // hired crews would be refused.
        services.clearProjectionFailure();
        for (const requestId of endedBefore) services.shownRequests.add(requestId);
        forgetUnrepeatableRequests(services.requestJournal, context.accountId, ({ requestId }) => endedBefore.has(requestId));
        return state;
      } catch (error) {
        failStage(error);
        return localFailure('LOCAL_PROJECTION_FAILED', true);
      }
    });

  /** Brings the missions of hired crews in line with the server. If that fails, throws a code. */
  const takeOverMissions = async (
    { aircraft }: CompanyStateOnServer,
    isFirst: boolean,
    context: RequestContext,
  ): Promise<void> => {
    enterStage('ai_reconcile');
    const reconciled = await services.runAiReconcile();
    if (!requestContext.isCurrent(context)) return;
    if (!reconciled.ok) {
      const code = reconciled.code || 'AI_RECONCILE_FAILED';
      // Reports about errors contain the `code`, but not the message.
      throw Object.assign(new Error(code), { code });
    }
    enterStage('recover_dispatch');
    if (isFirst) services.releaseUnsentAiDispatchesAfterBootstrap();
    enterStage('resume_hub_return');
    await services.resumeCompletedAiHubMoveReservations(aircraft);
  };

  const fail = ({ code, retryable }: Pick<V1Failure, 'code' | 'retryable'>): void =>
    pushAuthority({ type: 'SYNC_FAILED', code, retryable });

  /** Returns whether the save has a company. If the company is missing and the player wants it back, creates it first. */
  const findGame = async (context: RequestContext): Promise<boolean> => {
    const readiness = readSaveReadiness(save.getGameStateDb);
    if (readiness === 'UNREADABLE') fail({ code: 'SAVE_UNREADABLE', retryable: true });
    if (readiness !== 'NO_GAME') return readiness === 'READY';
    const isRecovered = recoveryModeActive && (await tryCreateRecoveryShell());
    if (!requestContext.isCurrent(context)) return false;
    if (isRecovered) {
      console.log('[v1:bootstrap] 복구 모드 — 최소 shell을 만들고 정상 경로로 진행한다');
      return true;
    }
    recoveryModeActive = false;
    console.log('[v1:bootstrap] 게임이 아직 만들어지지 않았다 — 서버 이관을 시작하지 않는다');
    pushAuthority({ type: 'NO_GAME' });
    return false;
  };

  /**
   * Synchronises the save with the server. If the player signs out or the save is replaced meanwhile, leaves the authority status
   * as it is.
   */
  const synchronise = async (context: RequestContext): Promise<void> => {
    const isCurrent = () => requestContext.isCurrent(context);
    if (!isCurrent()) return;
    enterStage('save_readiness');
    const isFirst = authorityStatus().syncedAt === null;
    if (!(await findGame(context))) return;
    // If the save belongs to another player, it must stay unchanged until they are back.
    if (!services.ownership.ownsCanonicalSave()) return fail({ code: 'ACCOUNT_ID_UNCONFIRMED', retryable: true });

    pushAuthority({ type: 'SYNC_STARTED' });
    if (!(await services.fetchLostRows()))
      return isCurrent() ? fail({ code: 'CLOUD_SAVE_UNAVAILABLE', retryable: true }) : undefined;
    enterStage('state_sync');
    // After an import, the server doesn't have the employees' seats and desks yet. Without this call, they would be lost.
    await services.syncAssignments();
    const state = await takeOverState(context);
    if (!isCurrent()) return;
    if (!state.ok) return fail(state);
    try {
      await takeOverMissions(state.data, isFirst, context);
    } catch (error) {
      if (!isCurrent()) return;
      failStage(error);
      console.error('[v1:sync] authoritative projection failed', error);
      return fail({ code: 'LOCAL_PROJECTION_FAILED', retryable: true });
    }
    if (!isCurrent()) return;
    enterStage('ai_rebase');
    const isRebased = await services.rebaseAiSessionsOnce();
    if (!isCurrent()) return;
    if (!isRebased) return fail({ code: 'AI_REBASE_FAILED', retryable: true });

    pushAuthority({ type: 'SYNC_OK', at: new Date(services.clock.now()).toISOString() });
    services.publishMovementProjection();
    recoveryModeActive = false;
    services.retryPendingOperations().catch((error) => console.error('[pending-queue]', error));
  };

  const runAuthoritySync = (): Promise<AuthorityStatus> => {
    const context = requestContext.capture();
    return inContext(context, async () => {
      await requestContext.run(() => synchronise(context), context);
      return authorityStatus();
    });
  };
  const markRecoveryMode = (): void => {
    recoveryModeActive = true;
  };

  const handlers = {
    'v1:authority-status': authorityStatus,
    'v1:authority-sync': runAuthoritySync,
    'v1:authority-logout': () => {
      requestContext.invalidate();
      pushAuthority({ type: 'LOGGED_OUT' });
      return authorityStatus();
    },
    'v1:mark-recovery-mode': markRecoveryMode,
  } satisfies Partial<PageCallHandlers>;
  return { runAuthoritySync, takeOverState: () => takeOverState(requestContext.capture()), markRecoveryMode, handlers };
};

/** Whether the server knows this company. Only the server sets `next_settlement_at`, so a save that wasn't imported has none. */
export const isCompanyKnownToServer = (db: Database): boolean =>
  db.prepare("SELECT 1 FROM user_status WHERE COALESCE(next_settlement_at, '') <> ''").get() !== undefined;

/** Removes the server's ids from the save, so that aircraft and staff are imported again. */
const becomeUnknown = (db: Database): void => {
  // If an import broke off half way, the ids from it stay, so that the next import only adds the other aircraft and employees.
  if (!isCompanyKnownToServer(db)) return;
  db.transaction(() => {
    db.exec(`UPDATE owned_aircraft SET server_instance_id = NULL; UPDATE hired_employees SET server_instance_id = NULL;
      UPDATE user_status SET next_settlement_at = NULL`);
  })();
};
