/**
 * Holds the authority: how far the save is known to agree with the server. Actions that cost or bring money wait for the phase
 * "READY".
 */
import type { AuthorityStatus, RewardEventDisplay } from '../../rules/records/server/connection.ts';
import { type DiagnosticErrorContext, diagnosticErrorContext } from '../diagnostics/failedServerCalls.ts';
import type { SignedInAccount } from '../save/accountSaveOwnership.ts';
import type { SharedServices } from '../services/sharedServices.ts';

/**
 * Tracks one status through the events of a synchronisation and tells the rest of the program
 * about each change. A pure function computes the next status, and the object built around it
 * keeps the current status, the stage reached and the details of the last error. Stages and errors
 * are noted separately from the status, so they must be set before the failure event that reports
 * them. This value is both the start and the state after logging out.
 */
export const INITIAL_AUTHORITY_STATUS: AuthorityStatus = {
  phase: 'OFFLINE',
  step: null,
  errorCode: null,
  syncedAt: null,
  retryable: false,
};

export type AuthorityEvent =
  | { readonly type: 'REWARD_EVENTS_RECEIVED'; readonly display: RewardEventDisplay | null }
  | { readonly type: 'LOGGED_OUT' | 'NO_GAME' | 'SYNC_STARTED' }
  /** `at`: an ISO time. */
  | { readonly type: 'SYNC_OK'; readonly at: string }
  | { readonly type: 'SYNC_FAILED'; readonly code: string; readonly retryable: boolean };

export const reduceAuthority = (status: AuthorityStatus, event: AuthorityEvent): AuthorityStatus => {
  // Clears what an earlier failure left behind, so that a new attempt or a success doesn't still
  // show its error code.
  const settled = { step: null, errorCode: null, retryable: false } as const;
  switch (event.type) {
    case 'REWARD_EVENTS_RECEIVED':
      // Changes only the display. The phase stays, so this event can arrive in the middle of a
      // synchronisation.
      return { ...status, rewardEvents: event.display };
    case 'LOGGED_OUT':
    case 'NO_GAME':
      return { ...INITIAL_AUTHORITY_STATUS };
    case 'SYNC_STARTED':
      return { ...status, ...settled, phase: 'AUTHORITY_SYNC_PENDING' };
    case 'SYNC_OK':
      return { ...status, ...settled, phase: 'READY', syncedAt: event.at };
    case 'SYNC_FAILED': {
      const { code: errorCode, retryable } = event;
      // The time of the last success is kept, so a failed attempt doesn't hide when the save last
      // agreed with the server.
      return { phase: 'SYNC_ERROR', step: null, errorCode, syncedAt: status.syncedAt, retryable };
    }
  }
};

/** The stages of a synchronisation, in their order. */
type SyncStage =
  'save_readiness' | 'state_sync' | 'apply_state' | 'ai_reconcile' | 'recover_dispatch' | 'resume_hub_return' | 'ai_rebase';

interface AuthorityStateServices extends Pick<SharedServices, 'diagnostics' | 'pushToWindow'> {
  readonly loadAuthData: () => SignedInAccount | null;
  /** Connects to the server's live events. Like `disconnectEvents`, this can safely be called several times in a row. */
  readonly connectEvents: () => void;
  readonly disconnectEvents: () => void;
}

export type AuthorityState = ReturnType<typeof createAuthorityState>;

export const createAuthorityState = (services: AuthorityStateServices) => {
  const { localDiagnostics, syncFailureReporter } = services.diagnostics;
  let status = INITIAL_AUTHORITY_STATUS;
  let stage: SyncStage = 'save_readiness';
  let errorDetail: Partial<DiagnosticErrorContext> = {};

  const recordStage = (failed: boolean): void =>
    localDiagnostics.record({ event: 'AUTHORITY_SYNC_STAGE', context: { stage, failed, ...(failed && errorDetail) } });

  return {
    authorityStatus: (): AuthorityStatus => status,
    /** To be called when the server's state couldn't be read. */
    onAuthorityReadFailed: (detail: DiagnosticErrorContext): void => {
      errorDetail = detail;
    },
    // The first stage marks a new run, so it also drops the error details of the previous one. The
    // other stages keep them.
    enterStage: (entered: SyncStage): void => {
      if (entered === 'save_readiness') errorDetail = {};
      stage = entered;
      recordStage(false);
    },
    // Records the failure under the stage entered last, but leaves the phase alone. The phase
    // changes only when SYNC_FAILED is passed to `pushAuthority`.
    failStage: (error: unknown): void => {
      errorDetail = diagnosticErrorContext(error);
      recordStage(true);
    },
    pushAuthority: (event: AuthorityEvent): void => {
      const { phase: previous_phase } = status;
      status = reduceAuthority(status, event);
      // The report takes `stage` and `errorDetail` as they are now. Without an earlier `failStage`
      // or `onAuthorityReadFailed` in this run, it has no details.
      if (event.type === 'SYNC_FAILED') {
        syncFailureReporter.record(services.loadAuthData()?.account_id, event.code, stage, errorDetail);
      }
      if (event.type === 'SYNC_STARTED') errorDetail = {};
      const { phase, step, errorCode: error_code, retryable } = status;
      const context = { authority_event: event.type, previous_phase, phase, step, error_code, retryable };
      localDiagnostics.record({ event: 'AUTHORITY_STATE_CHANGED', context });
      // Runs after every event, not only when the phase changes. A reward event during READY
      // therefore connects again, which is why connecting must be repeatable.
      if (phase === 'READY') services.connectEvents();
      else services.disconnectEvents();
      services.pushToWindow('v1:authority-state', status);
    },
  };
};
