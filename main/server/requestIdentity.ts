/** Finds the one request id under which a wish of the player reaches the server, however often it is sent. */
import type { PendingQueue } from './pendingQueue.ts';
import type { RequestJournal } from './requestJournal.ts';
import { V1_MUTATIONS } from './serverCalls.ts';

/** A queued operation is sent with the body and the id that it was first sent with, whatever its sender says now. */
export const bindPendingMutationIdentity = (
  journal: RequestJournal,
  queue: Pick<PendingQueue, 'find' | 'bindRequest'>,
  path: string,
  fingerprint: string,
  accountId: string | null,
): { readonly requestId: string; readonly body?: unknown } => {
  const operation = queue.find(fingerprint);
  if (!operation) return { requestId: journal.begin(path, fingerprint, { accountId }).requestId };
  if (operation.accountId !== accountId) throw new Error('REQUEST_CONTEXT_CHANGED');

  // The first versions wrote no account into the journal.
  const legacyId = operation.requestId ? undefined : journal.findPending(path, fingerprint)?.requestId;
  const { requestId } = journal.begin(path, fingerprint, { accountId, requestId: operation.requestId ?? legacyId });
  queue.bindRequest(operation.id, accountId, path, requestId);
  if (legacyId !== undefined) {
    // Both entries go, since they share the id, and one comes back.
    journal.complete(legacyId);
    journal.begin(path, fingerprint, { accountId, requestId });
  }
  return { requestId, body: operation.mutationBody ?? operation.payload };
};

interface LeaseConfirmation {
  readonly requestId: string;
  /** The one that was reserved first. */
  readonly registration: string;
}

/** One confirmation is one lease, also when its answer was lost and the player opens the dialog again. */
export const reserveLeaseConfirmation = (
  journal: RequestJournal,
  accountId: string | null,
  typeId: string,
  pickup: string,
  registration: string,
): LeaseConfirmation => {
  const path = V1_MUTATIONS.leaseAircraft;
  const prefix = `lease:${typeId}:${pickup}:`;
  for (const { requestId, endpoint, fingerprint, accountId: owner } of journal.pending()) {
    if (endpoint === path && owner === accountId && fingerprint?.startsWith(prefix)) {
      return { requestId, registration: fingerprint.slice(prefix.length) };
    }
  }
  return { requestId: journal.begin(path, prefix + registration, { accountId }).requestId, registration };
};
