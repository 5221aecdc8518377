/** What the server may have begun with an aircraft already: its answer is still missing. */
import type { PendingRequest } from '../../rules/records/server/result.ts';
import { relocationWish, startWish } from '../../rules/wishes.ts';

/** `pending`: requests of the account. */
export const hasPendingAiStart = (pending: readonly PendingRequest[], instanceId: string | null): boolean =>
  Boolean(instanceId) && pending.some(({ fingerprint }) => startWish.read(fingerprint)?.instanceId === instanceId);

export const pendingRelocations = (pending: readonly PendingRequest[], instanceId: string | null) =>
  pending
    .flatMap(({ fingerprint }) => relocationWish.read(fingerprint) ?? [])
    .filter((relocation) => relocation.instanceId === instanceId);
