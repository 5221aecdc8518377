import type { V1Failure } from '../../rules/records/server/callResult.ts';

/** Whether a failed request for a crew's pay might succeed if it is sent again later. */
export const isAiCollectRetryable = ({ status, code, retryable }: V1Failure): boolean =>
  retryable || status >= 500 || ['NETWORK_ERROR', 'UNAUTHORIZED', 'USER_NOT_FOUND'].includes(code);
