/** For whom a piece of work runs. What comes back for an earlier account, or an earlier save, is dropped. */
import { AsyncLocalStorage } from 'node:async_hooks';

export interface RequestContext {
  /** The scope of the signed-in account, such as "account:7", or null. */
  readonly accountId: string | null;
  /** Grows with each change of account, each sign-out and each replaced save. */
  readonly generation: number;
}

export interface RequestContextService {
  current(): RequestContext;
  /** That of the work that the caller belongs to, however many awaits ago it began. */
  capture(): RequestContext;
  isCurrent(context: RequestContext): boolean;
  invalidate(): void;
  run<Answer>(work: () => Answer, context?: RequestContext): Answer;
}

/** The account is read anew each time: it may change by itself. */
export const createRequestContext = (readAccount: () => string | null): RequestContextService => {
  const bound = new AsyncLocalStorage<RequestContext>();
  let generation = 0;
  const current = (): RequestContext => ({ accountId: readAccount(), generation });
  const capture = (): RequestContext => bound.getStore() ?? current();
  return {
    current,
    capture,
    isCurrent: (context) => context.generation === generation && context.accountId === readAccount(),
    invalidate: () => {
      generation += 1;
    },
    run: (work, context = capture()) => bound.run(context, work),
  };
};
