/** What the server's refusals say of hired crews. */
import type { V1Failure } from '../../rules/records/server/result.ts';

/** What may be asked again as it is. */
export const isAiCollectRetryable = ({ status, code, retryable }: V1Failure): boolean =>
  retryable || status >= 500 || ['NETWORK_ERROR', 'UNAUTHORIZED', 'USER_NOT_FOUND'].includes(code);
