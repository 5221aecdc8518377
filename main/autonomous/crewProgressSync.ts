/**
 * Keeps the progress of hired crews' flights in step with the server. The game reports the progress every 30 minutes. After a
 * restart, the flights continue from the progress that the server has confirmed.
 */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { RequestContextService } from '../accountAndSaveOfRequest.ts';
import type { AccountSaveOwnership } from '../save/accountSaveOwnership.ts';
import type { QueryReplyData } from '../serverLink/serverCalls.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import type { SharedServices } from '../services/sharedServices.ts';

export const AI_SERVER_CHECKPOINT_INTERVAL_MS = 30 * 60_000;
const SHUTDOWN_TIMEOUT_MS = 5000;
const RESUME_TIMEOUT_MS = 15_000;
const SECOND_TRY_AFTER_MS = 1500;

interface CrewProgressSyncServices extends Pick<SharedServices, 'save' | 'requestContext' | 'diagnostics' | 'clock'> {
  readonly v1Caller: Pick<V1Caller, 'query'>;
  readonly ownership: Pick<AccountSaveOwnership, 'ownsCanonicalSave'>;
  /** Null while nobody is signed in. */
  readonly currentSaveToken: () => string | null;
  readonly isShuttingDown: () => boolean;
}

type Checkpoint = V1Result<QueryReplyData<'aiCommitProgress'>>;
type Label = 'aiCheckpoint:periodic' | 'aiCheckpoint:shutdown' | 'aiCommitProgress';

export const createCrewProgressSync = (services: CrewProgressSyncServices) => {
  const { save, v1Caller, requestContext, ownership, clock } = services;
  const { aircraftAudit } = services.diagnostics;
  const readLinkedMissions = (): AiMissionRow[] =>
    save
      .getGameStateDb()
      .prepare<[], AiMissionRow>("SELECT * FROM ai_missions WHERE status = 'ACTIVE' AND server_session_id <> '' ORDER BY id")
      .all();

  /** Reports the crews' progress, without changing the save. Returns null when there is nothing to report. */
  const commitAiProgressToServer = async (label: Label, timeoutMs?: number): Promise<Checkpoint | null> => {
    if (!services.currentSaveToken()) return null;
    const sessions = claimsOf(label, readLinkedMissions);
    if (sessions.length === 0) return null;
    const result = await v1Caller.query('aiCommitProgress', { sessions }, timeoutMs === undefined ? {} : { timeoutMs });
    for (const answer of result.ok ? result.data.results : []) {
      const { session_id } = answer;
      const aircraft_instance_id = aircraftAudit.aircraftInstanceForAiSession(session_id);
      const fields = { aircraft_instance_id, ai_session_id: session_id, checkpoint_label: label };
      if (answer.ok) {
        const worker_result = { ok: true, anchor_elapsed_sec: answer.anchor_elapsed_sec } as const;
        aircraftAudit.recordAircraftOperation('AI_PROGRESS_CHECKPOINT_CONFIRMED', { ...fields, worker_result });
      } else {
        const worker_result = { ok: false, domain_code: answer.failure?.code ?? null } as const;
        aircraftAudit.recordAircraftOperation('AI_PROGRESS_CHECKPOINT_REJECTED', { ...fields, worker_result });
      }
    }
    return result;
  };

  let openGate = (_open: true): void => undefined;
  const gate = new Promise<true>((resolve) => {
    openGate = resolve;
  });
  let stopCheckpoints: (() => void) | null = null;
  const checkpointLater = (): (() => void) =>
    clock.after(AI_SERVER_CHECKPOINT_INTERVAL_MS, () => {
      stopCheckpoints = checkpointLater();
      commitAiProgressToServer('aiCheckpoint:periodic').catch((error) => console.error('[aiCheckpoint:periodic]', error));
    });
  /** Lets the page count the crews' flying time from now on, and starts the regular reports of that time to the server. */
  const openAiRuntime = (): void => {
    openGate(true);
    stopCheckpoints ??= checkpointLater();
  };

  const mayGoOn = (context: ReturnType<RequestContextService['capture']>): boolean =>
    requestContext.isCurrent(context) && ownership.ownsCanonicalSave() && !services.isShuttingDown();

  const attemptAiRebase = async (): Promise<boolean> => {
    const context = requestContext.capture();
    const result = await v1Caller.query('aiMissionResume', {}, { timeoutMs: RESUME_TIMEOUT_MS });
    if (!mayGoOn(context) || !result.ok) return false;
    const db = save.getGameStateDb();
    const rebase = db.prepare(
      "UPDATE ai_missions SET elapsed_sec = @anchor_elapsed_sec WHERE server_session_id = @session_id AND status = 'ACTIVE'",
    );
    db.transaction(() => {
      for (const { session_id, anchor_elapsed_sec } of result.data.sessions) rebase.run({ session_id, anchor_elapsed_sec });
    })();
    return true;
  };
  const tryRebase = (): Promise<boolean> =>
    attemptAiRebase().catch((error) => {
      console.error('[ai:rebase]', error);
      return false;
    });

  let isRebased = false;
  let running: Promise<boolean> | null = null;
  const rebaseTwice = async (): Promise<boolean> => {
    const context = requestContext.capture();
    let isDone = await tryRebase();
    if (!isDone && mayGoOn(context)) {
      await new Promise<void>((resolve) => clock.after(SECOND_TRY_AFTER_MS, resolve));
      isDone = mayGoOn(context) && (await tryRebase());
    }
    if (!isDone || !mayGoOn(context)) return false;
    isRebased = true;
    openAiRuntime();
    return true;
  };

  const hasLocalActiveAiSessions = (): boolean => {
    try {
      return readLinkedMissions().length > 0;
    } catch (error) {
      console.error('[ai:rebase]', error);
      return true;
    }
  };

  /** Sets the crews' progress to what the server has confirmed. Returns whether the crews can fly on. */
  const rebaseAiSessionsOnce = async (): Promise<boolean> => {
    if (!ownership.ownsCanonicalSave() || services.isShuttingDown()) return false;
    if (isRebased) return true;
    if (running) return running;
    if (!services.currentSaveToken()) {
      if (hasLocalActiveAiSessions()) return false;
      openAiRuntime();
      return true;
    }
    running = rebaseTwice().finally(() => {
      running = null;
    });
    return running;
  };

  const handlers = {
    'v1:ai-commit-progress': () => commitAiProgressToServer('aiCommitProgress'),
    'v1:ai-runtime-gate': () => gate,
  } satisfies Partial<PageCallHandlers>;
  return {
    rebaseAiSessionsOnce,
    stopCheckpoints: () => stopCheckpoints?.(),
    /**
     * Reports the crews' progress when the program ends. To be called after the page has stopped counting flying time, but before
     * the save is closed.
     */
    saveAiSnapshots: async (): Promise<void> => {
      await commitAiProgressToServer('aiCheckpoint:shutdown', SHUTDOWN_TIMEOUT_MS);
    },
    handlers,
  };
};

const claimsOf = (label: Label, readMissions: () => AiMissionRow[]) => {
  try {
    return readMissions().map(({ server_session_id, elapsed_sec, total_sec }) => ({
      session_id: server_session_id ?? '',
      claimed_elapsed_sec: total_sec > 0 ? Math.min(elapsed_sec, total_sec) : elapsed_sec,
    }));
  } catch (error) {
    console.error(`[${label}]`, error);
    return [];
  }
};
