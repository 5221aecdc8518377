/** Syncs the save with the server. A failed synchronisation is repeated after a delay, and then at each call of `recover`. */
import type { AuthorityStatus } from '../../rules/records/server/connection.ts';

interface Dependencies {
  readonly sync: () => Promise<AuthorityStatus>;
  readonly getStatus: () => AuthorityStatus;
  readonly setStatus: (status: AuthorityStatus) => void;
  /**
   * Called when a synchronisation has succeeded, or when it has failed and isn't repeated any more. `isCurrent` returns false
   * after `dispose`.
   */
  readonly settled: (status: AuthorityStatus, isCurrent: () => boolean) => Promise<void> | void;
  readonly random?: () => number;
}

const RETRY_DELAYS = [1000, 3000];
const FOCUS_COOLDOWN = 30_000;
/** Trying again doesn't help with these errors: only the player can do something about them. */
const AUTH_FAILURES = new Set(['UNAUTHORIZED', 'USER_NOT_FOUND', 'UNSUPPORTED_CLIENT', 'REQUEST_CONTEXT_CHANGED']);

const canRecoverAuthority = ({ phase, retryable, errorCode }: AuthorityStatus): boolean =>
  phase === 'SYNC_ERROR' && retryable && !AUTH_FAILURES.has(errorCode ?? '');

export const createAuthoritySyncRecovery = (dependencies: Dependencies) => {
  const { sync, getStatus, setStatus, settled, random = Math.random } = dependencies;
  let isDisposed = false;
  let running: Promise<void> | null = null;
  let endWait: (() => void) | undefined;
  let lastStarted = Number.NEGATIVE_INFINITY;

  const wait = (ms: number) =>
    new Promise<void>((resolve) => {
      const timer = setTimeout(resolve, ms);
      endWait = () => {
        clearTimeout(timer);
        resolve();
      };
    });
  const run = async (): Promise<void> => {
    for (let attempt = 0; !isDisposed; attempt += 1) {
      const status = await sync().catch(
        (): AuthorityStatus => ({
          ...getStatus(),
          phase: 'SYNC_ERROR',
          step: null,
          errorCode: 'AUTHORITY_SYNC_FAILED',
          retryable: true,
        }),
      );
      if (isDisposed) return;
      setStatus(status);
      const delay = RETRY_DELAYS[attempt];
      if (delay === undefined || !canRecoverAuthority(status)) return settled(status, () => !isDisposed);
      await wait(delay * (1 + random() * 0.25));
    }
  };
  /** Starts a synchronisation and its repetitions, or joins the synchronisation that is under way. */
  const start = (): Promise<void> => {
    if (isDisposed) return Promise.resolve();
    if (!running) {
      lastStarted = performance.now();
      running = run()
        .catch((error) => console.error('[authority] renderer refresh failed', error))
        .finally(() => {
          running = null;
        });
    }
    return running;
  };
  return {
    start,
    recover: async (source: 'connection' | 'focus'): Promise<void> => {
      if (!canRecoverAuthority(getStatus())) return;
      if (source === 'connection' || performance.now() - lastStarted >= FOCUS_COOLDOWN) await start();
    },
    dispose: (): void => {
      isDisposed = true;
      endWait?.();
    },
  };
};
