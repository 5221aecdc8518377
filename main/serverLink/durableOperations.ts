/** Sends queued operations: stored first, removed only on a definite answer whose effects are in the save. */
import type { V1Failure, V1Result } from '../../rules/records/server/result.ts';
import { errorText } from '../errorText.ts';
import type { Ground } from '../ground/ground.ts';
import { askUntilAnswered } from './lateAnswers.ts';
import type { NewOperation, OperationFailure, PendingOperation, PendingQueue } from './pendingQueue.ts';
import type { RequestJournal } from './requestJournal.ts';
import type { SingleFlight } from './singleFlight.ts';
import { contextChanged, localFailure } from './v1Response.ts';

export interface DurableServices extends Pick<Ground, 'requestContext'> {
  readonly pendingQueue: PendingQueue;
  /** By operation id. Whoever sends an operation in another way does that in here too: so nobody sends it twice at once. */
  readonly operationFlights: SingleFlight;
  readonly pushPendingSettlementCount: () => void;
  /** ISO time in UTC. */
  readonly now: () => string;
}

/** A missing sign-in passes as well as a missing network does. Only the third kind is an answer. */
export const classifySettlementFailure = ({
  code,
  status,
  retryable,
}: Pick<V1Failure, 'code' | 'status' | 'retryable'>): OperationFailure['classification'] => {
  if (code === 'NETWORK_ERROR' || status >= 500) return 'transient';
  if (code === 'UNAUTHORIZED' || code === 'USER_NOT_FOUND') return 'auth';
  return retryable ? 'transient' : 'permanent';
};

/** True when the operation has left the queue for good. */
export const recordOperationFailure = (
  { pendingQueue, now }: Pick<DurableServices, 'pendingQueue' | 'now'>,
  operationId: string,
  failure: V1Failure,
): boolean => {
  const classification = classifySettlementFailure(failure);
  const { code } = failure;
  if (classification === 'permanent') pendingQueue.remove(operationId, 'permanent', code);
  else pendingQueue.recordAttempt(operationId, { classification, code, at: now() });
  return classification === 'permanent';
};

/** For an operation whose answer was kept until now: everything that follows from it is done. */
export const forgetAnsweredOperation = (
  {
    pendingQueue,
    requestJournal,
  }: Pick<DurableServices, 'pendingQueue'> & { readonly requestJournal: Pick<RequestJournal, 'complete'> },
  operationId: string,
): void => {
  const requestId = pendingQueue.find(operationId)?.requestId;
  if (requestId) requestJournal.complete(requestId);
  pendingQueue.remove(operationId);
};

interface DurableMutation<Payload extends object | null, Data> extends Omit<NewOperation<Payload>, 'id'> {
  readonly operationId: string;
  /** The player has just clicked, and waits for the answer. */
  readonly isAwaited?: boolean;
  /** Passes the operation's id on as the fingerprint. */
  readonly send: (operation: PendingOperation<Payload>) => Promise<V1Result<Data>>;
  /** Writes the effects into the save. When it raises an error, the server is asked again later, and answers the same. */
  readonly finalize?: (payload: Payload, data: Data) => void;
  /** What the player is told then. */
  readonly localFailureCode: string;
}

export type RunDurableGameplayMutation = <Payload extends object | null, Data>(
  mutation: DurableMutation<Payload, Data>,
) => Promise<V1Result<Data>>;

export const createRunDurableGameplayMutation =
  (services: DurableServices & Pick<Ground, 'clock'>): RunDurableGameplayMutation =>
  ({ operationId, isAwaited = false, send, finalize, localFailureCode, ...intent }) => {
    const { pendingQueue, operationFlights, requestContext } = services;
    return operationFlights.run(operationId, async () => {
      const context = requestContext.capture();
      const operation = pendingQueue.enqueue({ id: operationId, ...intent });
      try {
        const ask = () => send(operation);
        const result = await (isAwaited ? askUntilAnswered(services.clock, ask) : ask());
        if (!requestContext.isCurrent(context)) return contextChanged();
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
