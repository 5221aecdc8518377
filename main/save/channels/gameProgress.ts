/*
 * Stores single game progress values for the page, but only while the save, the last
 * reconciliation and the page's epoch all belong to the current account and save. The page sends
 * its epoch with each value, and the handler compares it with the one derived from the current
 * context.
 */
import type { PageCallHandlers } from '../../../bridge/pageApis.ts';
import type { RequestContext, RequestContextService } from '../../accountAndSaveOfRequest.ts';
import { progressEpoch, writeGameProgress } from '../gameProgressValues.ts';
import type { SaveDatabaseAccess } from '../saveDatabaseAccess.ts';

export interface GameProgressServices {
  readonly save: Pick<SaveDatabaseAccess, 'getGameStateDb'>;
  readonly requestContext: Pick<RequestContextService, 'current' | 'isCurrent'>;
  /** Whether the save belongs to the signed-in account. */
  readonly ownsCanonicalSave: () => boolean;
  /** Returns which account and save were last reconciled with the server, or null before the first reconciliation. */
  readonly reconciledAccountContext: () => RequestContext | null;
}

export const createGameProgressHandlers = (services: GameProgressServices) => {
  const { save, requestContext, ownsCanonicalSave, reconciledAccountContext } = services;
  const isOfThisAccount = (epoch: unknown): boolean => {
    // Read once, so that the null check and isCurrent judge the same context.
    const reconciled = reconciledAccountContext();
    return (
      ownsCanonicalSave() &&
      reconciled !== null &&
      requestContext.isCurrent(reconciled) &&
      epoch === progressEpoch(requestContext.current())
    );
  };
  return {
    'gamestate:progress-write-sync': (key, value, epoch) => {
      // Thrown before the database is fetched, so a late write from a page with an old epoch
      // leaves the save untouched.
      if (!isOfThisAccount(epoch)) throw new Error('GAME_PROGRESS_CONTEXT_CHANGED');
      writeGameProgress(save.getGameStateDb(), key, value);
      return { ok: true };
    },
  } satisfies Partial<PageCallHandlers>;
};
