/** Sends queued operations again until the server has answered them for good. */
import type { Database } from 'better-sqlite3';
import type { ServerCallRefusedLate } from '../../bridge/v1/lateAnswers.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { AuthorityStatus, ServerAvailability } from '../../rules/records/server/connection.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import type { Clock } from '../clock.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { createConcurrentCallDeduplicator } from './concurrentCallDeduplicator.ts';
import { classifySettlementFailure, type DurableOperationServices } from './durableOperations.ts';
import type { OperationType, PendingOperation } from './pendingQueue.ts';
import { writeRejectionMail } from './rejectionMails.ts';

/**
 * Sends one operation again, and tells the page when the operation is done or finally refused. Has to use `operationFlights`, so
 * that no operation is sent twice at once. If the returned result is a final refusal, the player can get a mail about it.
 */
export type RetrySender = (operation: PendingOperation) => Promise<V1Result | undefined>;

export type RetrySenders = Readonly<Record<OperationType, RetrySender>>;

export interface RetryServices
  extends Pick<DurableOperationServices, 'pendingQueue' | 'operationFlights'>,
    Pick<SharedServices, 'requestContext' | 'pushToWindow'> {
  readonly authorityStatus: () => Pick<AuthorityStatus, 'phase'>;
  readonly retrySenders: RetrySenders;
  /**
   * If an earlier answer couldn't be written into the save, writes the server's whole state into it. Until that succeeds, every
   * other change is refused.
   */
  readonly mendSave: () => Promise<unknown>;
  /** Repeats open requests that are only in the request journal and not in the queue of operations, such as moves of aircraft. */
  readonly retryJournal: () => Promise<void>;
  readonly getGameStateDb: () => Database;
  readonly notifyEmailAdded: () => void;
}

/** The player was told that these operations will be done, so the page must hear of a refusal. */
const promisedCalls: Partial<Readonly<Record<OperationType, ServerCallRefusedLate>>> = {
  USED_MARKET_PURCHASE: 'POST /v1/market/used/purchase',
  MAINTENANCE_START: 'POST /v1/maintenance/start',
  MAINTENANCE_CANCEL: 'POST /v1/maintenance/cancel',
};

export const createOperationRetrier = (services: RetryServices) => {
  const { pendingQueue, operationFlights, requestContext, retrySenders } = services;
  // Without this, an operation would be sent twice if a slow server hadn't answered it before the next round of repetitions.
  const passes = createConcurrentCallDeduplicator();

  const retry = async (id: string): Promise<void> => {
    // The operation might have been answered while others were sent, so it is looked up again. Otherwise it would be booked
    // twice.
    const operation = pendingQueue.find(id);
    if (!operation) return;
    // An operation whose type only a newer version knows has no sender here. It stays in the queue.
    const send: RetrySender | undefined = retrySenders[operation.type];
    if (!send || operationFlights.isRunning(id) || passes.isRunning(id)) return;
    const result = await passes.run(id, () => send(operation));
    const isRejected = result?.ok === false && classifySettlementFailure(result) === 'permanent' && !pendingQueue.has(id);
    if (!isRejected) return;
    if (writeRejectionMail(services.getGameStateDb(), operation.type, result.code)) services.notifyEmailAdded();
    const call = promisedCalls[operation.type];
    if (call) services.pushToWindow('v1:late-refusal', call, readRefusalCode(result));
  };

  return (): Promise<void> =>
    requestContext.run(async () => {
      const context = requestContext.capture();
      if (services.authorityStatus().phase !== 'READY' || context.accountId === null) return;
      for (const { id } of pendingQueue.listForAccount(context.accountId)) {
        await services.mendSave();
        if (!requestContext.isCurrent(context)) return;
        await retry(id).catch((error) => console.error('[pending-queue]', id, error));
      }
      await services.mendSave();
      if (!requestContext.isCurrent(context)) return;
      await services.retryJournal().catch((error) => console.error('[ai:hub-move:retry] pending UUID retained', error));
    });
};

const PENDING_RETRY_INTERVAL_MS = 30_000;
/** The first pauses after a lost answer are short, because the connection is usually back in a moment. */
const FIRST_RETRIES_MS = [2000, 5000, 10_000];

interface RetrySchedule {
  start(retryPendingOperations: () => Promise<void>): void;
  stop(): void;
  /**
   * To be called with every change of the server's status. Once the server is back, the open operations are sent again at once.
   * If they go on failing, they are sent only after the usual pauses, even if the server answers other requests.
   */
  onServerAvailability(availability: Pick<ServerAvailability, 'status'>): void;
}

export const createRetrySchedule = (clock: Pick<Clock, 'after'>): RetrySchedule => {
  let retryPendingOperations = async (): Promise<void> => undefined;
  let stop: (() => void) | null = null;
  let failures = 0;
  /** True from the moment when the server is back until all open operations have been sent again without another failure. */
  let isReturning = false;

  const pass = async (): Promise<void> => {
    const before = failures;
    await retryPendingOperations().catch((error) => console.error('[pending-queue]', error));
    if (failures === before) isReturning = false;
  };
  const retryAfter = ([pause = PENDING_RETRY_INTERVAL_MS, ...later]: readonly number[]): void => {
    stop?.();
    stop = clock.after(pause, () => {
      retryAfter(later);
      void pass();
    });
  };
  const retryNow = async (): Promise<void> => {
    isReturning = true;
    retryAfter([]);
    await pass();
    if (isReturning && stop) retryAfter(FIRST_RETRIES_MS);
  };
  return {
    start: (retry) => {
      retryPendingOperations = retry;
      retryAfter([]);
    },
    stop: () => {
      stop?.();
      stop = null;
    },
    onServerAvailability: ({ status }) => {
      const isOffline = status === 'offline';
      if (isOffline) failures += 1;
      if (stop === null || status === 'unknown' || isReturning) return;
      if (isOffline) retryAfter(FIRST_RETRIES_MS);
      else void retryNow();
    },
  };
};
