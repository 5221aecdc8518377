/** Finds the one request id under which a wish of the player reaches the server, however often it is sent. */
import { leaseWish } from '../../rules/wishes.ts';
import type { PendingQueue } from './pendingQueue.ts';
import type { KeptRequest, RequestJournal } from './requestJournal.ts';
import { V1_MUTATIONS } from './serverCalls.ts';

export interface BegunMutation {
  readonly requestId: string;
  /** Sent in place of the caller's. */
  readonly body?: unknown;
  /** Forgets the request, when nothing of it has ever left the computer. Absent where it has to be kept all the same. */
  readonly takeBack?: () => void;
}

/**
 * A wish is sent with the body and the id that it was first sent with, whatever its sender says now. `kept`: what the
 * journal remembers of it; null for one that has to reach the server, however long that takes.
 */
export const bindPendingMutationIdentity = (
  journal: RequestJournal,
  queue: Pick<PendingQueue, 'find' | 'bindRequest'>,
  path: string,
  fingerprint: string,
  accountId: string | null,
  kept: KeptRequest | null = null,
): BegunMutation => {
  const operation = queue.find(fingerprint);
  if (!operation) {
    const before = journal.findPending(path, fingerprint, accountId);
    const { requestId, body } = journal.begin(path, fingerprint, { accountId }, kept ?? {});
    const wasSent = before !== null && before.body !== null;
    const takeBack = () => journal.takeBack(requestId, before);
    return { requestId, ...(body !== undefined && { body }), ...(kept && !wasSent && { takeBack }) };
  }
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

/**
 * One confirmation is one lease, also when its answer was lost and the player opens the dialog again. `isInFleet`: such
 * a registration is the company's already, and the next lease is another one.
 */
export const reserveLeaseConfirmation = (
  journal: Pick<RequestJournal, 'pending' | 'begin'>,
  accountId: string | null,
  typeId: string,
  pickup: string,
  registration: string,
  isInFleet: (registration: string) => boolean = () => false,
): LeaseConfirmation => {
  const path = V1_MUTATIONS.leaseAircraft;
  for (const { requestId, endpoint, fingerprint, accountId: owner } of journal.pending()) {
    const wish = endpoint === path && owner === accountId ? leaseWish.read(fingerprint) : null;
    if (wish?.typeId !== typeId || wish.pickupIcao !== pickup || isInFleet(wish.registration)) continue;
    return { requestId, registration: wish.registration };
  }
  // Nothing has been sent yet.
  const wish = leaseWish.write({ typeId, pickupIcao: pickup, registration });
  return { requestId: journal.begin(path, wish, { accountId }, { body: null }).requestId, registration };
};
