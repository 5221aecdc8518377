/**
 * Gives each account that signs in its own save: the save that it left on this computer, or else its backup, or else a save made
 * from the server's state.
 */
import type { AccountReconcileResult } from '../../bridge/accountAndItsSave.ts';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { CloudSaveStatus, CloudSaveTransferResult } from '../../bridge/saves.ts';
import { isDiskFull } from '../../desktop/system/diskFull.ts';
import type { AircraftToHubMover } from '../autonomous/aircraftToHubMover.ts';
import type { CrewMissionReconciliation } from '../autonomous/crewMissionReconciliation.ts';
import type { AuthorityState } from '../mirror/authorityStateMachine.ts';
import type { MovementProjections } from '../mirror/movementProjection.ts';
import type { LastReconciledAccountTracker } from '../save/accountSaveOwnership.ts';
import type { InstallServices } from '../save/installSave.ts';
import { readSaveReadiness, type SaveReadiness } from '../save/isCompanyInSave.ts';
import { rememberLostDatabase } from '../save/restoreRowsLostByDamage.ts';
import { restoreSaveOfReturningPlayer } from '../save/restoreSaveOfReturningPlayer.ts';
import type { SaveDatabaseAccess } from '../save/saveDatabaseAccess.ts';
import { needsCloudSaveRestore } from '../serverLink/cloud/restoreRule.ts';
import { type CloudAuth, type CloudClient, LEGACY_CLOUD_SAVE_SLOT } from '../serverLink/cloud/saveBackupHttpClient.ts';
import { createContextSingleFlight } from '../serverLink/concurrentCallDeduplicator.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { isCompanyKnownToServer, type SaveSynchroniser } from './saveSynchroniser.ts';
import { createSaveToFillFromServer } from './saveToFillFromServer.ts';
import type { ServerStateWriter } from './writeServerStateIntoSave.ts';

interface AccountSaveSwitcherServices
  extends LastReconciledAccountTracker,
    Omit<InstallServices, 'requestContext' | 'clock'>,
    Pick<CloudClient, 'getCloudSaveStatus'>,
    Pick<AuthorityState, 'pushAuthority'>,
    Pick<SaveSynchroniser, 'markRecoveryMode'>,
    Pick<MovementProjections, 'movementCommitVersion'>,
    Pick<ServerStateWriter, 'applyServerSync'>,
    Pick<CrewMissionReconciliation, 'runAiReconcile'>,
    Pick<AircraftToHubMover, 'resumeCompletedAiHubMoveReservations'>,
    Pick<SharedServices, 'requestContext' | 'clock'> {
  readonly v1Caller: Pick<V1Caller, 'get'>;
  /** Null while nobody is signed in. */
  readonly getCloudAuth: () => CloudAuth | null;
  readonly restoreCloudSave: (minimumRevision: number) => Promise<CloudSaveTransferResult>;
  readonly resetCanonicalSave: () => unknown;
}

/** The tables that are emptied when the account has no company on the server. */
const companyTables = [
  'hired_employees',
  'owned_aircraft',
  'hubs',
  'inventory',
  'visited_airports',
  'ai_missions',
  'user_status',
] as const;

export const createAccountSaveSwitcher = (services: AccountSaveSwitcherServices) => {
  const { save, ownership, requestContext, v1Caller, accountSaveResult } = services;
  const inContext = createContextSingleFlight();
  const readiness = () => readSaveReadiness(save.getGameStateDb);
  /**
   * True from the moment when the save is replaced until a reconciliation succeeds. The page is then loaded again, because it
   * still shows the earlier save.
   */
  let isPageBehind = false;

  const finish = (switched: boolean, legacyProgress: unknown): AccountReconcileResult => {
    const restored = isPageBehind;
    isPageBehind = false;
    return accountSaveResult(switched, restored, legacyProgress, !restored);
  };

  /** Replaces the current save with the account's backup, or with an empty save when `cloud` is null. */
  const replaceSave = async (cloud: CloudSaveStatus | null): Promise<void> => {
    services.markRecoveryMode();
    services.pushAuthority({ type: 'SYNC_STARTED' });
    if (cloud) {
      const restored = await services.restoreCloudSave(cloud.revision);
      if (!restored.success) throw new Error(restored.isDiskFull ? 'ENOSPC' : 'CLOUD_SAVE_RESTORE_FAILED');
      isPageBehind = true;
      return;
    }
    services.resetCanonicalSave();
    isPageBehind = true;
    if (readiness() !== 'NO_GAME') throw new Error('LOCAL_RESET_FAILED');
  };

  const fillFromServer = async (): Promise<void> => {
    const context = requestContext.capture();
    const requireSameAccount = (): void => {
      if (!requestContext.isCurrent(context)) throw new Error('ACCOUNT_CHANGED');
    };
    const version = services.movementCommitVersion();
    const state = await v1Caller.get('stateSync');
    requireSameAccount();
    const isStale = services.movementCommitVersion() !== version;
    if (!state.ok || isStale) throw new Error('AUTHORITY_SYNC_FAILED');
    const db = save.getGameStateDb();
    if (!state.data.migration?.economy_imported) {
      db.transaction(() => {
        for (const table of companyTables) db.exec(`DELETE FROM ${table}`);
      })();
      return;
    }
    const hasGame = readiness() === 'READY' || createSaveToFillFromServer(db, state.data, services.clock.serverNow());
    if (!hasGame) throw new Error('RECOVERY_SHELL_FAILED');
    services.applyServerSync(state.data);
    const missions = await services.runAiReconcile();
    requireSameAccount();
    if (!missions.ok) throw new Error('AI_RECONCILE_FAILED');
    await services.resumeCompletedAiHubMoveReservations(state.data.aircraft);
    requireSameAccount();
  };

  /** Whether the save was made before there were accounts. Such a save goes to the first account that has no company yet. */
  const isUnclaimed = async (): Promise<boolean> => {
    if (!ownership.hasNeverHadOwner() || isCompanyKnownToServer(save.getGameStateDb())) return false;
    const context = requestContext.capture();
    const state = await v1Caller.get('stateSync');
    if (!requestContext.isCurrent(context)) throw new Error('ACCOUNT_CHANGED');
    if (!state.ok) throw new Error('AUTHORITY_SYNC_FAILED');
    return !state.data.migration?.economy_imported;
  };

  const reconcile = async (scope: string, legacyProgress: unknown): Promise<AccountReconcileResult> => {
    const context = requestContext.capture();
    const auth = services.getCloudAuth();
    if (!auth) throw new Error('ACCOUNT_ID_UNCONFIRMED');
    const cloud = await services.getCloudSaveStatus(auth, LEGACY_CLOUD_SAVE_SLOT);
    if (!requestContext.isCurrent(context)) throw new Error('ACCOUNT_CHANGED');
    if (!cloud) throw new Error('CLOUD_SAVE_STATUS_UNAVAILABLE');

    const isSwitched = ownership.loadAccountOwner() !== scope;
    if (isSwitched && restoreSaveOfReturningPlayer(services)) {
      services.pushAuthority({ type: 'SYNC_STARTED' });
      isPageBehind = true;
    }
    // If `restoreSaveOfReturningPlayer` has replaced the save, the request context has changed, so the rest runs in the new
    // context.
    return requestContext.run(() => bringInLine(scope, cloud, isSwitched, legacyProgress), requestContext.current());
  };

  const bringInLine = async (
    scope: string,
    cloud: CloudSaveStatus,
    isSwitched: boolean,
    legacyProgress: unknown,
  ): Promise<AccountReconcileResult> => {
    const isOwner = ownership.loadAccountOwner() === scope;
    const found: SaveReadiness = readiness();
    // The save of another account is replaced anyway, so it needn't be readable.
    if (isOwner && found === 'UNREADABLE') throw new Error('SAVE_UNREADABLE');
    const hasGame = found === 'READY';
    const revision = isOwner && hasGame ? readSyncedRevision(save) : 0;
    // Only damage can make `revision` greater than the server's, so the backup may be the newer save after all. Its flights are
    // added to this save before the next upload replaces it.
    if (Number(revision) > cloud.revision) rememberLostDatabase(save.saveDir, 'flight_log.db');
    const mustRestore = needsCloudSaveRestore({ hasSameOwner: isOwner, hasGame, revision }, cloud);
    // If the save that was kept here for this account has lost its company, the company is read from the server.
    const hasLostGame = isOwner && isSwitched && !hasGame;
    if (isOwner && !mustRestore && !hasLostGame) return finish(isSwitched, legacyProgress);
    if (!isOwner && hasGame && !cloud.exists && (await isUnclaimed())) {
      ownership.saveAccountOwner();
      return finish(isSwitched, legacyProgress);
    }

    if (mustRestore || !isOwner) await replaceSave(mustRestore ? cloud : null);
    if (ownership.currentAccountScope() !== scope) throw new Error('ACCOUNT_CHANGED');
    await requestContext.run(fillFromServer, requestContext.current());
    if (ownership.currentAccountScope() !== scope) throw new Error('ACCOUNT_CHANGED');
    ownership.saveAccountOwner();
    return finish(isSwitched, legacyProgress);
  };

  const handlers = {
    'auth:reconcile-account': async (_googleSub, legacyProgress) => {
      const scope = ownership.currentAccountScope();
      if (scope === null) throw new Error('ACCOUNT_ID_UNCONFIRMED');
      const context = requestContext.current();
      const reconciled = services.reconciledAccountContext();
      if (reconciled && requestContext.isCurrent(reconciled)) {
        return accountSaveResult(false, false, legacyProgress, false);
      }
      try {
        return await inContext(context, () => requestContext.run(() => reconcile(scope, legacyProgress), context));
      } catch (cause) {
        // On a full disk, SQLite also reports other errors, such as "disk I/O error".
        throw isDiskFull(save.saveDir) ? new Error('ENOSPC', { cause }) : cause;
      }
    },
    'v1:check-existing-server-save': async () => {
      const fail = (reason: string): never => {
        throw new Error(`[check-existing-server-save] ${reason}`);
      };
      const state = await v1Caller.get('stateSync');
      if (!state.ok) return fail('state sync failed');
      const { migration, account } = state.data;
      if (migration?.economy_imported) return { found: true, company_name: account?.company_name ?? null };
      const auth = services.getCloudAuth() ?? fail('cloud save auth unavailable');
      const cloud = (await services.getCloudSaveStatus(auth, LEGACY_CLOUD_SAVE_SLOT)) ?? fail('cloud save status unavailable');
      return cloud.exists ? { found: true, company_name: null } : { found: false };
    },
  } satisfies Partial<PageCallHandlers>;
  return { handlers };
};

const readSyncedRevision = (save: Pick<SaveDatabaseAccess, 'getGameStateDb'>): unknown =>
  save.getGameStateDb().prepare('SELECT cloud_synced_revision FROM user_status WHERE id = 1').pluck().get();
