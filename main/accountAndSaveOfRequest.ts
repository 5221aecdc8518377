/** Remembers for which account and save a request was begun, so that its answer can be dropped if one of them has changed. */
import { AsyncLocalStorage } from 'node:async_hooks';

export interface RequestContext {
  /** The signed-in account, such as "account:7", or null while no account is known. */
  readonly accountId: string | null;
  /** Increases with each change of account, each sign-out and each replaced save. */
  readonly generation: number;
}

export interface RequestContextService {
  current(): RequestContext;
  /** Returns the context in which the caller's work began, however many awaits ago. */
  capture(): RequestContext;
  isCurrent(context: RequestContext): boolean;
  invalidate(): void;
  run<Answer>(work: () => Answer, context?: RequestContext): Answer;
}

/** `readAccount` is called whenever the current account is needed, because the account can change at any moment. */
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
