/**
 * Reports to the server that an aircraft has arrived from a flight without a mission, and writes the player a mail about it. The
 * server's answer is kept until the mail is written.
 */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import { storedAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { parseAiSearch } from '../../rules/autonomous/missionSearchAndFerryToStart.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { V1Result, V1Success } from '../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { workerOutcome } from '../diagnostics/fleetAuditLog.ts';
import { readAircraftLocalIds } from '../mirror/localIdsOfAircraftAndStaff.ts';
import { findAircraft } from '../save/gameState/fleet.ts';
import { ensureFerryCompletionEmail, type FerryNotice, readFerryCompletionNotice } from '../save/mailbox/ferryMail.ts';
import {
  type DurableOperationServices,
  forgetAnsweredOperation,
  recordOperationFailure,
} from '../serverLink/durableOperations.ts';
import type { RequestJournal } from '../serverLink/requestJournal.ts';
import type { RetrySender } from '../serverLink/retryPendingOperations.ts';
import type { MutationBody } from '../serverLink/serverCalls.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import {
  accountOrSaveChangedFailure,
  impossibleNowFailure,
  localFailure,
  signedOutFailure,
} from '../serverLink/v1RequestHeadersAndResponse.ts';
import { wishIdBuilders } from '../serverLink/wishIdBuilders.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { tryOrLog } from '../tryOrLog.ts';
import { isAircraftPurchaseDelivery, shouldSendAircraftAcquisitionEmail } from './acquisitionMail.ts';

interface TransitArrivalServices
  extends DurableOperationServices,
    Pick<SharedServices, 'save' | 'reference' | 'mailbox' | 'diagnostics'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
  readonly requestJournal: Pick<RequestJournal, 'complete'>;
}

/**
 * The request that reports an arrival, and facts for the mails about it. The save no longer has these facts once the aircraft has
 * arrived.
 */
interface Arrival extends MutationBody<'transitArrive'> {
  readonly hub_return: boolean;
  readonly purchase_delivery: boolean;
  readonly ferry_notice?: FerryNotice | null;
}

type Reply = ServerReplyData<'POST /v1/operations/transit/arrive'>;

export const createTransitArrival = (services: TransitArrivalServices) => {
  const { v1Caller, pendingQueue, operationFlights, requestContext, save, mailbox, diagnostics } = services;
  const { recordAircraftOperation, recordAircraftStateChange, aircraftLifecycleSnapshot } = diagnostics.aircraftAudit;

  const describeArrival = (aircraft: OwnedAircraftRow, instanceId: string, to_icao: string): Arrival => {
    const isFerry = aircraft.status === 'FERRY' && !aircraft.hub_move_eta;
    const notice = isFerry
      ? readFerryCompletionNotice(save.getGameStateDb(), instanceId, mailbox.emailEmployeeJapaneseName)
      : null;
    const hub_return = Boolean(aircraft.hub_move_eta);
    const isSearchFerry = parseAiSearch(aircraft.ai_search_json)?.phase === 'ferry';
    const purchase_delivery = !notice && !isSearchFerry && isAircraftPurchaseDelivery(aircraft);
    return {
      aircraft_instance_id: instanceId,
      to_icao,
      expected_arrives_at: aircraft.transit_server_arrives_at,
      hub_return,
      purchase_delivery,
      ...(!hub_return && !purchase_delivery && { ferry_notice: notice }),
    };
  };

  const attempt = (tag: string, writeMail: () => boolean): boolean => {
    try {
      if (writeMail()) mailbox.notifyEmailAdded();
      return true;
    } catch (error) {
      console.error(tag, error);
      return false;
    }
  };

  /** Writes the mails about an arrival. Returns false when one of them couldn't be written, and has to be tried again. */
  const writeMails = (id: string, arrival: Arrival, { movement }: Reply): boolean => {
    const db = save.getGameStateDb();
    const { aircraft_instance_id: instanceId, to_icao: icao, hub_return, purchase_delivery, ferry_notice: notice } = arrival;
    const cause = movement?.cause ?? null;
    // If the aircraft has been sold since, the mails about its delivery and its return to the hub are left out, because they need
    // the aircraft's row in the save.
    const isOwned = readAircraftLocalIds(db).has(instanceId);
    const isAcquired = isOwned && shouldSendAircraftAcquisitionEmail(cause, purchase_delivery && !notice, false);
    const isHome = isOwned && (hub_return || cause === 'HUB_TRANSFER' || cause === 'AI_RETURN_HUB');
    const isFerried = cause === null || cause === 'FERRY_COMPLETE';
    const findAirport = (code: string) => services.reference.airports.getByIcao(storedAirportCode(code));
    const outcomes = [
      !isAcquired || mailbox.ensureAircraftAcquiredEmail(instanceId),
      !isHome || attempt('[hub-return-email] failed', () => mailbox.ensureAircraftHubReturnEmail(instanceId, id, icao)),
      !(notice && isFerried) ||
        attempt('[ferry-complete-email] failed', () => ensureFerryCompletionEmail(db, id, icao, notice, findAirport)),
    ];
    return outcomes.every(Boolean);
  };

  const send = (id: string, accountId: string, arrival: Arrival): Promise<V1Result<Reply>> =>
    operationFlights.run(id, async () => {
      const context = requestContext.capture();
      const { aircraft_instance_id, to_icao, expected_arrives_at } = arrival;
      const mutationBody = { aircraft_instance_id, to_icao, expected_arrives_at };
      const operation = pendingQueue.enqueue({
        id,
        type: 'AIRCRAFT_TRANSIT_ARRIVAL',
        accountId,
        payload: arrival,
        mutationBody,
      });
      const before = aircraftLifecycleSnapshot(aircraft_instance_id);
      const audited = { aircraft_instance_id, to_icao, operation_id: id };
      recordAircraftOperation('AIRCRAFT_TRANSIT_ARRIVAL_REQUESTED', audited);
      try {
        const known = operation.localResult as V1Success<Reply> | undefined;
        const result = known ?? (await v1Caller.mutate('transitArrive', mutationBody, id));
        if (!requestContext.isCurrent(context)) return accountOrSaveChangedFailure();
        const outcome = { ...audited, worker_result: workerOutcome(result) };
        if (!result.ok) {
          recordOperationFailure(services, id, result);
          recordAircraftOperation('AIRCRAFT_TRANSIT_ARRIVAL_REJECTED', outcome);
          return result;
        }
        // If the answer can't be stored, the arrival still counts: the next attempt gets the same answer from the server.
        if (!known) {
          tryOrLog('[pending] successful reply retention failed', () => pendingQueue.storeLocalResult(id, result));
        }
        if (writeMails(id, operation.payload, result.data)) {
          tryOrLog('[transit-arrival:local-ack]', () => forgetAnsweredOperation(services, id));
        }
        const after = aircraftLifecycleSnapshot(aircraft_instance_id);
        const change = { reason: 'TRANSIT_ARRIVED', source: 'main.sendTransitArrival', before, after };
        recordAircraftStateChange('AIRCRAFT_TRANSIT_ARRIVAL_CONFIRMED', change, outcome);
        return result;
      } finally {
        services.pushPendingSettlementCount();
      }
    });

  const arrive: PageCallHandlers['v1:transit-arrive'] = async (aircraftId, toIcao, shownEta) => {
    const aircraft = findAircraft(save.getGameStateDb(), aircraftId);
    const instanceId = aircraft?.server_instance_id;
    if (!instanceId) return localFailure('AIRCRAFT_NOT_MIGRATED', false);
    const eta = aircraft.transit_eta ?? aircraft.ferry_eta;
    const isOther = aircraft.transit_to_icao !== toIcao || (shownEta && eta && shownEta !== eta);
    if (aircraft.transit_to_icao && isOther) return impossibleNowFailure('STALE_TRANSIT_EVENT');
    const { accountId } = requestContext.capture();
    if (accountId === null) return signedOutFailure();
    const id = wishIdBuilders.transitArrival(instanceId, shownEta ?? '');
    // If the arrival is already queued, its stored description is used, because it was made while the aircraft was still on its
    // way.
    const stored = pendingQueue.find(id)?.payload as Arrival | undefined;
    return send(id, accountId, stored ?? describeArrival(aircraft, instanceId, toIcao));
  };

  const retryArrival: RetrySender = ({ id, accountId, payload }) => send(id, accountId, payload as Arrival);
  return { arrive, retryArrival };
};
