/**
 * Begins, completes and cancels maintenance on the server. Each request is sent again until its outcome is known, and completed
 * maintenance stays in the queue until the player has got a mail about it.
 */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { LateAnswerAboutMaintenance } from '../../bridge/v1/fleet.ts';
import type { V1Result, V1Success } from '../../rules/records/server/callResult.ts';
import type { ServerCallName, ServerReplyData } from '../../rules/records/server/calls.ts';
import { readAircraftLocalIds } from '../mirror/localIdsOfAircraftAndStaff.ts';
import { fieldsOf, textOrEmpty } from '../readUntypedValues.ts';
import { findEmail } from '../save/mailbox/insertEmail.ts';
import {
  type DurableOperationServices,
  forgetAnsweredOperation,
  type RunDurableGameplayMutation,
  recordOperationFailure,
} from '../serverLink/durableOperations.ts';
import type { RequestJournal } from '../serverLink/requestJournal.ts';
import type { RetrySender } from '../serverLink/retryPendingOperations.ts';
import type { MutationBody } from '../serverLink/serverCalls.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { accountOrSaveChangedFailure, localFailure, signedOutFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import { wishIdBuilders } from '../serverLink/wishIdBuilders.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { tryOrLog } from '../tryOrLog.ts';

interface MaintenanceOperationServices
  extends Omit<DurableOperationServices, 'pushPendingSettlementCount'>,
    Pick<SharedServices, 'save' | 'pushToWindow'> {
  readonly v1Caller: V1Caller;
  readonly runDurableGameplayMutation: RunDurableGameplayMutation;
  readonly requestJournal: Pick<RequestJournal, 'complete'>;
}

type Answer<Call extends ServerCallName> = Promise<V1Result<ServerReplyData<Call>>>;
type Completed = ServerReplyData<'POST /v1/maintenance/complete'>;

export const createMaintenanceOperations = (services: MaintenanceOperationServices) => {
  const { v1Caller, pendingQueue, requestContext, save, pushToWindow } = services;

  const start = (
    accountId: string,
    payload: MutationBody<'maintenanceStart'>,
    isAwaited: boolean,
  ): Answer<'POST /v1/maintenance/start'> =>
    services.runDurableGameplayMutation({
      type: 'MAINTENANCE_START',
      accountId,
      payload,
      operationId: wishIdBuilders.maintenanceStart(payload.aircraft_instance_id),
      isAwaited,
      send: (operation) => v1Caller.mutate('maintenanceStart', operation.payload, operation.id),
      localFailureCode: 'LOCAL_MAINTENANCE_START_FAILED',
    });

  const cancel = (accountId: string, session_id: string, isAwaited: boolean): Answer<'POST /v1/maintenance/cancel'> =>
    services.runDurableGameplayMutation({
      type: 'MAINTENANCE_CANCEL',
      accountId,
      payload: { session_id },
      operationId: wishIdBuilders.maintenanceCancel(session_id),
      isAwaited,
      send: (operation) => v1Caller.mutate('maintenanceCancel', operation.payload, operation.id),
      localFailureCode: 'LOCAL_MAINTENANCE_CANCEL_FAILED',
    });

  /** Completes the maintenance. Once the server has agreed, later calls get its stored answer. */
  const complete = (accountId: string, session_id: string): Answer<'POST /v1/maintenance/complete'> => {
    const id = wishIdBuilders.maintenanceComplete(session_id);
    return services.operationFlights.run(id, async () => {
      const context = requestContext.capture();
      const { localResult } = pendingQueue.enqueue({ id, type: 'MAINTENANCE_COMPLETE', accountId, payload: { session_id } });
      if (localResult) return localResult as V1Success<Completed>;
      const result = await v1Caller.mutate('maintenanceComplete', { session_id }, id);
      if (!requestContext.isCurrent(context)) return accountOrSaveChangedFailure();
      // If the answer can't be stored, the next attempt gets the same answer from the server.
      if (result.ok) tryOrLog('[pending] successful reply retention failed', () => pendingQueue.storeLocalResult(id, result));
      else recordOperationFailure(services, id, result);
      return result;
    });
  };

  /** Tells the page about an aircraft's maintenance, or returns false when the save lacks the aircraft. */
  const tellPage = (instanceId: string, describe: (localId: number) => LateAnswerAboutMaintenance): boolean => {
    const localId = readAircraftLocalIds(save.getGameStateDb()).get(instanceId);
    if (localId !== undefined) pushToWindow('v1:maintenance-synced', describe(localId));
    return localId !== undefined;
  };

  const retryStart: RetrySender = async ({ accountId, payload }) => {
    const result = await start(accountId, payload as MutationBody<'maintenanceStart'>, false);
    if (result.ok) {
      const { session, quote, economy } = result.data;
      tellPage(session.aircraft_instance_id, (localId) => ({ op: 'START', localId, session, quote, economy }));
    }
    return result;
  };
  const retryCancel: RetrySender = async ({ accountId, payload }) => {
    const sessionId = textOrEmpty(fieldsOf(payload).session_id);
    const result = await cancel(accountId, sessionId, false);
    if (result.ok) {
      const { session, economy } = result.data;
      tellPage(session.aircraft_instance_id, (localId) => ({ op: 'CANCEL', localId, sessionId, economy }));
    }
    return result;
  };

  const retryComplete: RetrySender = async ({ id, accountId, payload }) => {
    const sessionId = textOrEmpty(fieldsOf(payload).session_id);
    const result = await complete(accountId, sessionId);
    if (result.ok) {
      const { aircraft, mechanics } = result.data;
      const news = { op: 'COMPLETE', sessionId, result: result.data, aircraft, mechanics } as const;
      const isTold = tellPage(aircraft.instance_id, (localId) => ({ ...news, localId }));
      // If the aircraft has been sold since, no page will ever acknowledge the result, so the operation is removed here.
      if (!isTold) forgetAnsweredOperation(services, id);
    }
    return result;
  };

  /** Calls `send` with the signed-in account, or fails if nobody is signed in. */
  const asPlayer = async <Data>(send: (accountId: string) => Promise<V1Result<Data>>): Promise<V1Result<Data>> => {
    const { accountId } = requestContext.capture();
    return accountId === null ? signedOutFailure() : send(accountId);
  };

  const handlers = {
    'v1:maintenance-start': (aircraftId, coupons?) => {
      const { costItemId, timeItemId } = coupons ?? { costItemId: null, timeItemId: null };
      const select = 'SELECT server_instance_id FROM owned_aircraft WHERE id = ?';
      const aircraft_instance_id = save.getGameStateDb().prepare<[number], string | null>(select).pluck().get(aircraftId);
      if (!aircraft_instance_id) return localFailure('AIRCRAFT_NOT_MIGRATED', false);
      const wish = { aircraft_instance_id, cost_item_id: costItemId, time_item_id: timeItemId };
      return asPlayer((account) => start(account, wish, true));
    },
    'v1:maintenance-complete': (sessionId) => asPlayer((account) => complete(account, sessionId)),
    'v1:maintenance-cancel': (sessionId) => asPlayer((account) => cancel(account, sessionId, true)),
    'v1:maintenance-complete-local-ack': (sessionId) => {
      const operation = pendingQueue.find(wishIdBuilders.maintenanceComplete(sessionId));
      const { accountId } = requestContext.capture();
      if (!operation?.localResult || operation.accountId !== accountId) throw new Error('MAINTENANCE_RECEIPT_MISSING');
      // The result stays in the queue until the mail is stored. Otherwise the player might never hear of the maintenance.
      const mail = findEmail(save.getGameStateDb(), `MAINTENANCE:${sessionId}`);
      if (mail === undefined) throw new Error('MAINTENANCE_MAIL_NOT_SAVED');
      forgetAnsweredOperation(services, operation.id);
      return true;
    },
  } satisfies Partial<PageCallHandlers>;
  const retrySenders = { MAINTENANCE_START: retryStart, MAINTENANCE_COMPLETE: retryComplete, MAINTENANCE_CANCEL: retryCancel };
  return { handlers, retrySenders };
};
