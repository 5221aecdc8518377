/** Finds an aircraft's open requests, which the server may have carried out already although its answer is missing. */
import type { PendingRequest } from '../../rules/records/server/callResult.ts';
import { crewMissionStartWishFormat, relocationWishFormat } from '../../rules/wishesStoredAsStrings.ts';

/** Whether a request to start an autonomous mission with this aircraft is open. `pending` holds the account's open requests. */
export const hasPendingAiStart = (pending: readonly PendingRequest[], instanceId: string | null): boolean =>
  Boolean(instanceId) &&
  pending.some(({ fingerprint }) => crewMissionStartWishFormat.read(fingerprint)?.instanceId === instanceId);

export const pendingRelocations = (pending: readonly PendingRequest[], instanceId: string | null) =>
  pending
    .flatMap(({ fingerprint }) => relocationWishFormat.read(fingerprint) ?? [])
    .filter((relocation) => relocation.instanceId === instanceId);
