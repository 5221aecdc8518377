/** The server's refusals of what hired crews do carry their reason as JSON inside the message. */

import type { V1Failure } from '../../rules/records/server/result.ts';
import { type Fields, readStored, record } from '../../rules/shapes.ts';

/** `status`: how the mission ended, when it did. `detail_expired`: the server no longer keeps what it paid. */
export const readReason = ({ message }: V1Failure): Fields => readStored(message, record) ?? {};

/** The aircraft flies a mission that this game may not know yet. */
export const isAircraftBusy = (failure: V1Failure): boolean => {
  const { code } = readReason(failure);
  return failure.code === 'CONFLICT' && (code ? code === 'AIRCRAFT_BUSY' : Boolean(failure.message?.includes('AIRCRAFT_BUSY')));
};

/** What may be asked again as it is. */
export const isAiCollectRetryable = ({ status, code, retryable }: V1Failure): boolean =>
  retryable || status >= 500 || ['NETWORK_ERROR', 'UNAUTHORIZED', 'USER_NOT_FOUND'].includes(code);
