/**
 * Runs the steps that end the program. They run only once, even if the end is requested several times. If a step fails, the
 * failure is logged, and the next step still runs.
 */
import { type Clock, systemClock } from '../clock.ts';
import { errorText } from '../errorText.ts';

type ShutdownReason = 'normal' | 'update';

interface ShutdownOptions {
  readonly uploadTimeoutMs: number;
  readonly steps: {
    readonly uploadCloudSave: (reason: ShutdownReason) => Promise<unknown>;
    readonly stopRuntime: () => void;
    readonly saveAiSnapshots: () => Promise<unknown>;
    readonly finalizeSaves: () => void;
  };
  readonly logger?: Pick<Console, 'warn' | 'error'>;
  readonly clock?: Clock;
}

export interface ShutdownCoordinator {
  readonly phase: 'idle' | 'preparing' | 'ready';
  /** Why the shutdown was first requested. Later requests don't change this. */
  readonly reason: ShutdownReason | null;
  readonly isReady: boolean;
  /** Whether the updater will end the program. If so, nothing else is allowed to end it. */
  readonly isUpdateInstallPending: boolean;
  /** Begins the shutdown, or joins the one that is under way. Resolves when all steps have run, and never rejects. */
  request(reason: ShutdownReason): Promise<void>;
  /**
   * Throws when the save is sealed. To be called before a save database is opened: an unencrypted database that is opened after
   * the sealing would count as the newest save at the next start.
   */
  refuseWhenSealed(): void;
}

const silent = { warn: () => undefined, error: () => undefined };

export const createShutdownCoordinator = (options: ShutdownOptions): ShutdownCoordinator => {
  const { uploadTimeoutMs, steps, logger = silent, clock = systemClock } = options;
  let phase: ShutdownCoordinator['phase'] = 'idle';
  let reason: ShutdownReason | null = null;
  let running = Promise.resolve();
  let sealed = false;

  const attempt = async (failure: string, step: () => unknown): Promise<void> => {
    try {
      await step();
    } catch (error) {
      logger.error(`[shutdown] ${failure}: ${errorText(error)}`);
    }
  };

  const run = async (first: ShutdownReason): Promise<void> => {
    await attempt('클라우드 업로드를 시작하지 못했습니다', async () => {
      const outcome = await awaitUploadWithTimeout(steps.uploadCloudSave(first), uploadTimeoutMs, clock);
      if (outcome === 'timeout') {
        logger.warn(`[shutdown] 클라우드 업로드가 ${uploadTimeoutMs}ms 안에 끝나지 않아 종료를 계속 진행합니다`);
      } else if (outcome === 'failed') {
        logger.warn('[shutdown] 클라우드 업로드에 실패했습니다 — 종료를 계속 진행합니다(다음 접속 때 재시도됨)');
      }
    });
    await attempt('런타임 정리 실패', steps.stopRuntime);
    await attempt('AI 진행량 스냅샷 실패', steps.saveAiSnapshots);
    sealed = true;
    await attempt('세이브 종료 처리 실패', steps.finalizeSaves);
    phase = 'ready';
  };

  return {
    get phase() {
      return phase;
    },
    get reason() {
      return reason;
    },
    get isReady() {
      return phase === 'ready';
    },
    get isUpdateInstallPending() {
      return reason === 'update';
    },
    request: (asked) => {
      if (phase === 'idle') {
        phase = 'preparing';
        reason = asked;
        running = Promise.resolve(asked).then(run);
      } else if (phase === 'preparing' && asked !== reason) {
        logger.warn(`[shutdown] 이미 '${reason}' 종료 준비가 진행 중이라 '${asked}' 요청은 그 완료를 기다립니다`);
      }
      return running;
    },
    refuseWhenSealed: () => {
      if (sealed) throw new Error('SAVE_SEALED');
    },
  };
};

/** Waits for the upload, but not longer than the time limit. After that, the upload goes on in the background. */
const awaitUploadWithTimeout = (
  upload: Promise<unknown>,
  timeLimitMs: number,
  clock = systemClock,
): Promise<'ok' | 'failed' | 'timeout'> =>
  new Promise((resolve) => {
    const cancel = clock.giveUpAfter(timeLimitMs, () => resolve('timeout'));
    const settle = (outcome: 'ok' | 'failed') => () => {
      cancel();
      resolve(outcome);
    };
    upload.then(settle('ok'), settle('failed'));
  });
