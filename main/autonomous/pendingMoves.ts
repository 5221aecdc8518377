/** What the server may have begun with an aircraft already: its answer is still missing. */
import type { PendingRequest } from '../authority/hubReturnGuard.ts';

const names = (pending: readonly PendingRequest[], instanceId: string | null, ...wishes: string[]): boolean =>
  Boolean(instanceId) &&
  pending.some(({ fingerprint }) => wishes.some((wish) => fingerprint?.startsWith(`${wish}:${instanceId}:`)));

/** `pending`: requests of the account. */
export const hasPendingAiStart = (pending: readonly PendingRequest[], instanceId: string | null): boolean =>
  names(pending, instanceId, 'ai-start');

/** Meanwhile the plan of its search stays as it is. */
export const hasPendingAiSearchMutation = (pending: readonly PendingRequest[], instanceId: string | null): boolean =>
  names(pending, instanceId, 'ai-start', 'relocate');
