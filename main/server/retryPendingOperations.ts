/** Sends queued operations again until the server has answered them for good. */
import type { Database } from 'better-sqlite3';
import type { AuthorityStatus } from '../../rules/records/server/connection.ts';
import type { V1Result } from '../../rules/records/server/result.ts';
import type { Clock } from '../clock.ts';
import { classifySettlementFailure, type DurableServices } from './durableOperations.ts';
import type { OperationType, PendingOperation } from './pendingQueue.ts';
import { writeRejectionMail } from './rejectionMails.ts';
import type { RequestContextService } from './requestContext.ts';
import { createSingleFlight } from './singleFlight.ts';

/**
 * Sends one operation again, inside `operationFlights`, and tells the page when it has come to an end. What it gives
 * decides whether the player gets a mail.
 */
export type RetrySender = (operation: PendingOperation) => Promise<V1Result | undefined>;

export type RetrySenders = Readonly<Record<OperationType, RetrySender>>;

export interface RetryServices extends Pick<DurableServices, 'pendingQueue' | 'operationFlights'> {
  readonly requestContext: Pick<RequestContextService, 'capture' | 'isCurrent' | 'run'>;
  readonly authorityStatus: () => Pick<AuthorityStatus, 'phase'>;
  readonly retrySenders: RetrySenders;
  /** For moves of aircraft, which are in the journal alone. */
  readonly retryUnresolvedHubMoves: () => Promise<void>;
  readonly getGameStateDb: () => Database;
  readonly notifyEmailAdded: () => void;
}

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
    if (isRejected && writeRejectionMail(services.getGameStateDb(), operation.type, result.code)) services.notifyEmailAdded();
  };

  return (): Promise<void> =>
    requestContext.run(async () => {
      const context = requestContext.capture();
      if (services.authorityStatus().phase !== 'READY' || context.accountId === null) return;
      for (const { id } of pendingQueue.listForAccount(context.accountId)) {
        if (!requestContext.isCurrent(context)) return;
        await retry(id).catch((error) => console.error('[pending-queue]', id, error));
      }
      if (!requestContext.isCurrent(context)) return;
      await services
        .retryUnresolvedHubMoves()
        .catch((error) => console.error('[ai:hub-move:retry] pending UUID retained', error));
    });
};

const PENDING_RETRY_INTERVAL_MS = 30_000;

/** The returned function ends it. */
export const startRetryingPendingOperations = (retryPendingOperations: () => Promise<void>, clock: Pick<Clock, 'after'>) => {
  const waitAndRetry = () =>
    clock.after(PENDING_RETRY_INTERVAL_MS, () => {
      stop = waitAndRetry();
      retryPendingOperations().catch((error) => console.error('[pending-queue]', error));
    });
  let stop = waitAndRetry();
  return (): void => stop();
};
