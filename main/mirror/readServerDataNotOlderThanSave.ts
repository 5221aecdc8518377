import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { RequestContextService } from '../accountAndSaveOfRequest.ts';
import { accountOrSaveChangedFailure, localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { MovementProjections } from './movementProjection.ts';

const TRIES = 4;

/**
 * Calls `read`. If the save has changed meanwhile, the answer might be older than that change, so `read` is called again. Fails
 * with `staleCode` after `TRIES` calls.
 */
export const readServerDataNotOlderThanSave = async <Data>(
  { movementCommitVersion }: Pick<MovementProjections, 'movementCommitVersion'>,
  requestContext: Pick<RequestContextService, 'capture' | 'isCurrent'>,
  read: () => Promise<V1Result<Data>>,
  staleCode: string,
): Promise<V1Result<Data>> => {
  const context = requestContext.capture();
  for (let tries = 0; tries < TRIES; tries += 1) {
    const version = movementCommitVersion();
    const answer = await read();
    if (!requestContext.isCurrent(context)) return accountOrSaveChangedFailure();
    if (!answer.ok || movementCommitVersion() === version) return answer;
  }
  return localFailure(staleCode, true);
};
