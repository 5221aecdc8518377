/**
 * Sends operations that must survive a crash. Each is queued first, and leaves the queue only when it has a definite answer whose
 * effects are in the save.
 */
import type { V1Failure, V1Result } from '../../rules/records/server/callResult.ts';
import { errorText } from '../errorText.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import type { ConcurrentCallDeduplicator } from './concurrentCallDeduplicator.ts';
import { askUntilAnswered } from './lateAnswers.ts';
import type { NewOperation, OperationFailure, PendingOperation, PendingQueue } from './pendingQueue.ts';
import type { RequestJournal } from './requestJournal.ts';
import { accountOrSaveChangedFailure, localFailure } from './v1RequestHeadersAndResponse.ts';

export interface DurableOperationServices extends Pick<SharedServices, 'requestContext'> {
  readonly pendingQueue: PendingQueue;
  /** The operations that are being sent, by id. Every sender has to use this, so that no operation is sent twice at once. */
  readonly operationFlights: ConcurrentCallDeduplicator;
  readonly pushPendingSettlementCount: () => void;
  /** ISO time in UTC. */
  readonly now: () => string;
}

/** Only "permanent" is a definite answer. After any other failure, the operation is sent again later. */
export const classifySettlementFailure = ({
  code,
  status,
  retryable,
}: Pick<V1Failure, 'code' | 'status' | 'retryable'>): OperationFailure['classification'] => {
  if (code === 'NETWORK_ERROR' || status >= 500) return 'transient';
  if (code === 'UNAUTHORIZED' || code === 'USER_NOT_FOUND') return 'auth';
  return retryable ? 'transient' : 'permanent';
};

/**
 * Removes an operation that was refused for good, or else notes the failed attempt. Returns whether the operation was removed.
 */
export const recordOperationFailure = (
  { pendingQueue, now }: Pick<DurableOperationServices, 'pendingQueue' | 'now'>,
  operationId: string,
  failure: V1Failure,
): boolean => {
  const classification = classifySettlementFailure(failure);
  const { code } = failure;
  if (classification === 'permanent') pendingQueue.remove(operationId, 'permanent', code);
  else pendingQueue.recordAttempt(operationId, { classification, code, at: now() });
  return classification === 'permanent';
};

/**
 * Removes an operation from the queue of operations and the request journal. To be called once everything that follows from its
 * answer is done.
 */
export const forgetAnsweredOperation = (
  {
    pendingQueue,
    requestJournal,
  }: Pick<DurableOperationServices, 'pendingQueue'> & { readonly requestJournal: Pick<RequestJournal, 'complete'> },
  operationId: string,
): void => {
  const requestId = pendingQueue.find(operationId)?.requestId;
  if (requestId) requestJournal.complete(requestId);
  pendingQueue.remove(operationId);
};

interface DurableMutation<Payload extends object | null, Data> extends Omit<NewOperation<Payload>, 'id'> {
  readonly operationId: string;
  /** Whether the player waits for the answer. If so, and the answer gets lost, the operation is repeated for some seconds. */
  readonly isAwaited?: boolean;
  /** Sends the operation. Has to pass the operation's id as the fingerprint of the request. */
  readonly send: (operation: PendingOperation<Payload>) => Promise<V1Result<Data>>;
  /** Writes the results into the save. If this throws, the operation is sent again later, and the server repeats its answer. */
  readonly finalize?: (payload: Payload, data: Data) => void;
  /** The error code that the caller gets when `finalize` has failed. */
  readonly localFailureCode: string;
}

export type RunDurableGameplayMutation = <Payload extends object | null, Data>(
  mutation: DurableMutation<Payload, Data>,
) => Promise<V1Result<Data>>;

export const createDurableMutationRunner =
  (services: DurableOperationServices & Pick<SharedServices, 'clock'>): RunDurableGameplayMutation =>
  ({ operationId, isAwaited = false, send, finalize, localFailureCode, ...intent }) => {
    const { pendingQueue, operationFlights, requestContext } = services;
    return operationFlights.run(operationId, async () => {
      const context = requestContext.capture();
      const operation = pendingQueue.enqueue({ id: operationId, ...intent });
      try {
        const ask = () => send(operation);
        const result = await (isAwaited ? askUntilAnswered(services.clock, ask) : ask());
        if (!requestContext.isCurrent(context)) return accountOrSaveChangedFailure();
        if (!result.ok) {
          recordOperationFailure(services, operationId, result);
          return result;
        }
        try {
          finalize?.(operation.payload, result.data);
        } catch (error) {
          const failure = { ...localFailure(localFailureCode, true, errorText(error)), requestId: result.requestId };
          recordOperationFailure(services, operationId, failure);
          return failure;
        }
        pendingQueue.remove(operationId);
        return result;
      } finally {
        services.pushPendingSettlementCount();
      }
    });
  };
