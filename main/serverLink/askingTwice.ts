import type { V1Caller } from './v1Caller.ts';

/**
 * For a queued operation: the queue asks again only after a while, and the player would read that his purchase has no
 * answer. So one that got lost is asked for once more at once, as the same request.
 */
export const askingTwice = <Caller extends Pick<V1Caller, 'mutate'>>(caller: Caller): Caller => {
  const mutate: V1Caller['mutate'] = async (name, body, fingerprint, options) => {
    const result = await caller.mutate(name, body, fingerprint, options);
    const { requestId } = result;
    const isLost = !result.ok && result.retryable && result.code === 'NETWORK_ERROR' && requestId;
    return isLost ? caller.mutate(name, body, fingerprint, { ...options, requestId }) : result;
  };
  return { ...caller, mutate };
};
