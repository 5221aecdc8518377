/**
 * Keeps operations that must not be lost, whatever happens between the player's click and the server's answer. Each is stored
 * before it is sent, under an id that describes the wish. It stays until there is a definite answer whose effects are in the
 * save.
 */
import type { V1Success } from '../../rules/records/server/callResult.ts';
import { errorText } from '../errorText.ts';
import { type Fields, isNumber } from '../readUntypedValues.ts';
import { createPendingRequestStorage, type TextStorage } from './pendingRequestStorage.ts';

export type OperationType =
  | 'PLAYER_FLIGHT_PREPARE'
  | 'PLAYER_FLIGHT_SETTLEMENT'
  | 'MISSION_ACCEPTANCE'
  | 'RATING_CHECKRIDE_GRANT'
  | 'MISSION_CRASH'
  | 'MISSION_LEASE_ABANDON'
  | 'COMPETITIVE_MISSION_ABANDON'
  | 'USED_MARKET_PURCHASE'
  | 'AIRCRAFT_TRANSIT_ARRIVAL'
  | 'MAINTENANCE_START'
  | 'MAINTENANCE_COMPLETE'
  | 'MAINTENANCE_CANCEL'
  | 'SERVER_MAINTENANCE_SETTLEMENT';

/** Whether the player waits for the answer, because it brings the pay for a flight or the result of a check ride. */
const countsAsSettlement: Readonly<Record<OperationType, boolean>> = {
  PLAYER_FLIGHT_PREPARE: false,
  PLAYER_FLIGHT_SETTLEMENT: true,
  MISSION_ACCEPTANCE: false,
  RATING_CHECKRIDE_GRANT: true,
  MISSION_CRASH: false,
  MISSION_LEASE_ABANDON: false,
  COMPETITIVE_MISSION_ABANDON: false,
  USED_MARKET_PURCHASE: false,
  AIRCRAFT_TRANSIT_ARRIVAL: false,
  MAINTENANCE_START: false,
  MAINTENANCE_COMPLETE: false,
  MAINTENANCE_CANCEL: false,
  SERVER_MAINTENANCE_SETTLEMENT: true,
};

/** Also returns true for an operation of an unknown type: a newer version may have queued it for the player's pay. */
export const isForFlightPayOrCheckRide = ({ type }: Pick<PendingOperation, 'type'>): boolean => countsAsSettlement[type] ?? true;

export interface NewOperation<Payload = unknown> {
  readonly id: string;
  readonly type: OperationType;
  /** The account to which the operation belongs, such as "account:7". */
  readonly accountId: string;
  /** What is needed to send the operation again. */
  readonly payload: Payload;
  /** The body of the request, if it differs from the payload. */
  readonly mutationBody?: unknown;
}

export interface PendingOperation<Payload = unknown> extends NewOperation<Payload> {
  readonly createdAt: string;
  /** The number of failed attempts. */
  readonly attempts: number;
  readonly lastAttemptAt: string | null;
  readonly lastFailure: OperationFailure | null;
  /** The server's answer, kept until all its effects are in the save. While it is kept, the operation isn't sent again. */
  readonly localResult?: V1Success;
  /** `requestId` and `endpoint` are set when the operation is first sent, and never change again. */
  readonly requestId?: string;
  readonly endpoint?: string;
}

export interface OperationFailure {
  readonly classification: 'transient' | 'auth' | 'permanent';
  readonly code: string;
  readonly at: string;
}

type QueueEvent = 'PENDING_PERMANENT_REJECTION' | 'PENDING_RETRY_SUCCEEDED' | 'PENDING_RETRY_FAILED';

interface PendingQueueServices {
  readonly storage: TextStorage;
  /** ISO time in UTC. */
  readonly now: () => string;
  readonly onDiagnostic?: (event: QueueEvent, operation: PendingOperation, code: string | undefined) => void;
}

export interface PendingQueue {
  /** Queues the operation, unless one with the same id is queued already. Returns the queued one. */
  enqueue<Payload extends object | null>(operation: NewOperation<Payload>): PendingOperation<Payload>;
  remove(id: string, outcome?: 'success' | 'permanent', code?: string): void;
  recordAttempt(id: string, failure: OperationFailure): void;
  /**
   * Stores the id and the path of the request that sends the operation. Throws "PENDING_UUID_MISMATCH" when the operation already
   * has a different id or path, and "PENDING_OPERATION_MISSING" when the account has no such operation.
   */
  bindRequest(id: string, accountId: string | null, endpoint: string, requestId: string): void;
  storeLocalResult(id: string, result: V1Success): void;
  has(id: string): boolean;
  find(id: string): PendingOperation | undefined;
  listForAccount(accountId: string | null): readonly PendingOperation[];
  all(): readonly PendingOperation[];
  /** Removes all operations of the account, and returns them. */
  discardForAccount(accountId: string): readonly PendingOperation[];
}

export const createPendingQueue = ({ storage, now, onDiagnostic }: PendingQueueServices): PendingQueue => {
  const stored = createPendingRequestStorage(storage, readOperation);
  const find = (id: string) => stored.read().find((operation) => operation.id === id);

  const report = (event: QueueEvent, operation: PendingOperation, code?: string): void => {
    try {
      onDiagnostic?.(event, operation, code);
    } catch (error) {
      console.error('[pending-queue] diagnostics failed', errorText(error));
    }
  };

  /** Changes the stored operation with this id. Returns null when there is none. */
  const change = (
    id: string,
    fieldsToSet: (operation: PendingOperation) => Partial<PendingOperation>,
  ): PendingOperation | null => {
    const operations = stored.read();
    const place = operations.findIndex((operation) => operation.id === id);
    const operation = operations[place];
    if (!operation) return null;
    const changed = { ...operation, ...fieldsToSet(operation) };
    stored.write(operations.with(place, changed));
    return changed;
  };

  return {
    enqueue: <Payload extends object | null>(operation: NewOperation<Payload>) => {
      const known = find(operation.id);
      // The same id means the same wish, and so the same type of payload.
      if (known) return known as PendingOperation<Payload>;
      const added = { ...operation, createdAt: now(), attempts: 0, lastAttemptAt: null, lastFailure: null };
      stored.write([...stored.read(), added]);
      return added;
    },
    remove: (id, outcome = 'success', code) => {
      const operations = stored.read();
      const removed = operations.find((operation) => operation.id === id);
      if (!removed) return;
      stored.leave(operations.filter((operation) => operation !== removed));
      report(outcome === 'permanent' ? 'PENDING_PERMANENT_REJECTION' : 'PENDING_RETRY_SUCCEEDED', removed, code);
    },
    recordAttempt: (id, failure) => {
      const changed = change(id, ({ attempts }) => ({
        attempts: attempts + 1,
        lastAttemptAt: now(),
        lastFailure: failure,
      }));
      if (changed) report('PENDING_RETRY_FAILED', changed, failure.code);
    },
    bindRequest: (id, accountId, endpoint, requestId) => {
      const bound = change(id, (operation) => {
        if (operation.accountId !== accountId) throw new Error('PENDING_OPERATION_MISSING');
        const isOther = (operation.requestId ?? requestId) !== requestId || (operation.endpoint ?? endpoint) !== endpoint;
        if (isOther) throw new Error('PENDING_UUID_MISMATCH');
        return { requestId, endpoint };
      });
      if (!bound) throw new Error('PENDING_OPERATION_MISSING');
    },
    storeLocalResult: (id, localResult) => {
      if (!change(id, () => ({ localResult }))) throw new Error('PENDING_OPERATION_MISSING');
    },
    has: (id) => find(id) !== undefined,
    find,
    listForAccount: (accountId) => stored.read().filter((operation) => operation.accountId === accountId),
    all: stored.read,
    discardForAccount: (accountId) => {
      const operations = stored.read();
      const discarded = operations.filter((operation) => operation.accountId === accountId);
      if (discarded.length > 0) stored.write(operations.filter((operation) => operation.accountId !== accountId));
      return discarded;
    },
  };
};

const readOperation = (fields: Fields): PendingOperation | null => {
  const { id, type, accountId, createdAt, attempts } = fields;
  const isOperation = [id, type, accountId, createdAt].every((value) => typeof value === 'string') && 'payload' in fields;
  // The type isn't checked, so that an operation from a newer version of the game stays in the queue. It just isn't sent.
  return isOperation ? ({ ...fields, attempts: isNumber(attempts) ? attempts : 0 } as unknown as PendingOperation) : null;
};
