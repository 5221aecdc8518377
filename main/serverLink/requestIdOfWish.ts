/** Finds the one request id under which a wish of the player reaches the server, however often it is sent. */
import { leaseWishFormat } from '../../rules/wishesStoredAsStrings.ts';
import type { PendingQueue } from './pendingQueue.ts';
import type { KeptRequest, RequestJournal } from './requestJournal.ts';
import { V1_MUTATIONS } from './serverCalls.ts';

export interface RequestOfWish {
  readonly requestId: string;
  /** The body that was sent first. It is sent again in place of the caller's body. */
  readonly body?: unknown;
  /**
   * Removes the request from the request journal, or restores its earlier entry. To be called when the request never left the
   * computer. Absent when the entry must stay even then.
   */
  readonly takeBack?: () => void;
}

/**
 * Returns the id and the body with which a wish was first sent, even if its sender passes another body now. `kept` is what the
 * journal stores besides the request's id, path and account. If `kept` is null, the result has no `takeBack`, so the request
 * stays in the journal until it is answered.
 */
export const bindPendingMutationIdentity = (
  journal: RequestJournal,
  queue: Pick<PendingQueue, 'find' | 'bindRequest'>,
  path: string,
  fingerprint: string,
  accountId: string | null,
  kept: KeptRequest | null = null,
): RequestOfWish => {
  const operation = queue.find(fingerprint);
  if (!operation) {
    const before = journal.findPending(path, fingerprint, accountId);
    const { requestId, body } = journal.begin(path, fingerprint, { accountId }, kept ?? {});
    const wasSent = before !== null && before.body !== null;
    const takeBack = () => journal.takeBack(requestId, before);
    return { requestId, ...(body !== undefined && { body }), ...(kept && !wasSent && { takeBack }) };
  }
  if (operation.accountId !== accountId) throw new Error('REQUEST_CONTEXT_CHANGED');

  // The first versions wrote no account into the request journal, so their entry has to be found without an account.
  const legacyId = operation.requestId ? undefined : journal.findPending(path, fingerprint)?.requestId;
  const { requestId } = journal.begin(path, fingerprint, { accountId, requestId: operation.requestId ?? legacyId });
  queue.bindRequest(operation.id, accountId, path, requestId);
  if (legacyId !== undefined) {
    // `complete` removes the old entry and the new one, since they share the id. So the new one is added again.
    journal.complete(legacyId);
    journal.begin(path, fingerprint, { accountId, requestId });
  }
  return { requestId, body: operation.mutationBody ?? operation.payload };
};

interface LeaseConfirmation {
  readonly requestId: string;
  /**
   * The registration of the leased aircraft. A repeated request keeps its first registration, even if the caller passes another
   * one now.
   */
  readonly registration: string;
}

/**
 * Stores the request for a lease before the player confirms it. If an earlier request for the same aircraft type and airport is
 * unanswered, returns that request instead, so that nothing is leased twice. `isInFleet` tells whether the company already has an
 * aircraft with this registration. If so, the earlier lease has succeeded, and a new request begins.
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
    const wish = endpoint === path && owner === accountId ? leaseWishFormat.read(fingerprint) : null;
    if (wish?.typeId !== typeId || wish.pickupIcao !== pickup || isInFleet(wish.registration)) continue;
    return { requestId, registration: wish.registration };
  }
  // The body is null, because nothing has been sent yet.
  const wish = leaseWishFormat.write({ typeId, pickupIcao: pickup, registration });
  return { requestId: journal.begin(path, wish, { accountId }, { body: null }).requestId, registration };
};
