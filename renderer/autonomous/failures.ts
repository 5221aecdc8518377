/** What the server's refusals say of hired crews. */

import type { V1Failure } from '../../rules/records/server/result.ts';
import { readRefusal } from '../../rules/serverRefusal.ts';

/** The aircraft flies a mission that this game may not know yet. */
export const isAircraftBusy = (failure: V1Failure): boolean => {
  const { code } = readRefusal(failure);
  return failure.code === 'CONFLICT' && (code ? code === 'AIRCRAFT_BUSY' : Boolean(failure.message?.includes('AIRCRAFT_BUSY')));
};

/** What may be asked again as it is. */
export const isAiCollectRetryable = ({ status, code, retryable }: V1Failure): boolean =>
  retryable || status >= 500 || ['NETWORK_ERROR', 'UNAUTHORIZED', 'USER_NOT_FOUND'].includes(code);
