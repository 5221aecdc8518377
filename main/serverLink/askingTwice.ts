import type { V1Caller } from './v1Caller.ts';

/**
 * A deal whose answer got lost is asked for once more at once: the request keeps its id, so the server books it only
 * once, and the player doesn't read that his purchase has failed while the money is gone.
 */
export const askingTwice = <Caller extends Pick<V1Caller, 'mutate'>>(caller: Caller): Caller => {
  const mutate: V1Caller['mutate'] = async (...call) => {
    const result = await caller.mutate(...call);
    return !result.ok && result.retryable && result.code === 'NETWORK_ERROR' ? caller.mutate(...call) : result;
  };
  return { ...caller, mutate };
};
