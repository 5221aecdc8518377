/** Sends queued operations again until the server has answered them for good. */
import type { Database } from 'better-sqlite3';
import type { SentUntilAnswered } from '../../bridge/v1/lateAnswers.ts';
import type { AuthorityStatus, ServerAvailability } from '../../rules/records/server/connection.ts';
import type { V1Result } from '../../rules/records/server/result.ts';
import { reasonOf } from '../../rules/serverRefusal.ts';
import type { Clock } from '../clock.ts';
import type { Ground } from '../ground/ground.ts';
import { classifySettlementFailure, type DurableServices } from './durableOperations.ts';
import type { OperationType, PendingOperation } from './pendingQueue.ts';
import { writeRejectionMail } from './rejectionMails.ts';
import { createSingleFlight } from './singleFlight.ts';

/**
 * Sends one operation again, inside `operationFlights`, and tells the page when it has come to an end. What it gives
 * decides whether the player gets a mail.
 */
export type RetrySender = (operation: PendingOperation) => Promise<V1Result | undefined>;

export type RetrySenders = Readonly<Record<OperationType, RetrySender>>;

export interface RetryServices
  extends Pick<DurableServices, 'pendingQueue' | 'operationFlights'>,
    Pick<Ground, 'requestContext' | 'pushToWindow'> {
  readonly authorityStatus: () => Pick<AuthorityStatus, 'phase'>;
  readonly retrySenders: RetrySenders;
  /** After an answer that could not be written into the save: until it is in line again, everything else is refused. */
  readonly mendSave: () => Promise<unknown>;
  /** For what is in the journal alone: moves of aircraft, and all other wishes without an answer. */
  readonly retryJournal: () => Promise<void>;
  readonly getGameStateDb: () => Database;
  readonly notifyEmailAdded: () => void;
}

/** The player has read that these will be done. */
const promisedCalls: Partial<Readonly<Record<OperationType, SentUntilAnswered>>> = {
  USED_MARKET_PURCHASE: 'POST /v1/market/used/purchase',
  MAINTENANCE_START: 'POST /v1/maintenance/start',
  MAINTENANCE_CANCEL: 'POST /v1/maintenance/cancel',
};

export const createRetryPendingOperations = (services: RetryServices) => {
  const { pendingQueue, operationFlights, requestContext, retrySenders } = services;
  // A slow server keeps one pass busy while the next one begins.
  const passes = createSingleFlight();

  const retry = async (id: string): Promise<void> => {
    // Read again: while the ones before it were sent, this one may have been answered, and would be paid twice.
    const operation = pendingQueue.find(id);
    if (!operation) return;
    // None for a type of a newer version: its operation stays where it is.
    const send: RetrySender | undefined = retrySenders[operation.type];
    if (!send || operationFlights.isRunning(id) || passes.isRunning(id)) return;
    const result = await passes.run(id, () => send(operation));
    const isRejected = result?.ok === false && classifySettlementFailure(result) === 'permanent' && !pendingQueue.has(id);
    if (!isRejected) return;
    if (writeRejectionMail(services.getGameStateDb(), operation.type, result.code)) services.notifyEmailAdded();
    const call = promisedCalls[operation.type];
    if (call) services.pushToWindow('v1:late-refusal', call, reasonOf(result));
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
/** After a lost answer: most often the connection is back in a moment. */
const FIRST_RETRIES_MS = [2000, 5000, 10_000];

interface PendingRetries {
  start(): void;
  stop(): void;
  /**
   * Of every change of it. Once the server is back, nobody waits for the next pass; but while it goes on failing with what is
   * open, it is asked for that at the pace of its troubles, whatever else it answers.
   */
  onServerAvailability(availability: Pick<ServerAvailability, 'status'>): void;
}

export const createPendingRetries = (
  retryPendingOperations: () => Promise<void>,
  clock: Pick<Clock, 'after'>,
): PendingRetries => {
  let stop: (() => void) | null = null;
  let failures = 0;
  /** From the moment when the server came back until all that is open has been asked for without trouble. */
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
    start: () => retryAfter([]),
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
