/** Reads from the server what the save is to take over whole. */
import type { V1Result } from '../../rules/records/server/result.ts';
import type { RequestContextService } from '../requestContext.ts';
import { contextChanged, localFailure } from '../serverLink/v1Response.ts';
import type { MovementProjections } from './movementProjection.ts';

const TRIES = 4;

/**
 * An answer that reaches the save meanwhile is newer than what was read, so that is read anew. `staleCode`: what the caller
 * is told when the save never rests.
 */
export const readCurrent = async <Data>(
  { movementCommitVersion }: Pick<MovementProjections, 'movementCommitVersion'>,
  requestContext: Pick<RequestContextService, 'capture' | 'isCurrent'>,
  read: () => Promise<V1Result<Data>>,
  staleCode: string,
): Promise<V1Result<Data>> => {
  const context = requestContext.capture();
  for (let tries = 0; tries < TRIES; tries += 1) {
    const version = movementCommitVersion();
    const answer = await read();
    if (!requestContext.isCurrent(context)) return contextChanged();
    if (!answer.ok || movementCommitVersion() === version) return answer;
  }
  return localFailure(staleCode, true);
};
