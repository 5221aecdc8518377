/**
 * Gets the pay for a flight in two steps: the server prices the flight after the landing, and pays when the player completes the
 * mission. Both requests are repeated until they are answered, and take effect only once.
 */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { MissionPrepareInput, PrepareStatus } from '../../bridge/v1/missions.ts';
import type { V1Failure, V1Result } from '../../rules/records/server/callResult.ts';
import type { FlightPriceRequest } from '../../rules/records/server/missionCalls.ts';
import { workerOutcome } from '../diagnostics/fleetAuditLog.ts';
import { preservedMissionCrewBlock, readLocalActiveMission } from '../save/storedMission.ts';
import { classifySettlementFailure } from '../serverLink/durableOperations.ts';
import type { GameServerClient } from '../serverLink/gameServerClient.ts';
import type { RetrySender } from '../serverLink/retryPendingOperations.ts';
import type { MutationBody, MutationReplyData } from '../serverLink/serverCalls.ts';
import { serverFailureOf } from '../serverLink/serverFailure.ts';
import { localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import { wishIdBuilders } from '../serverLink/wishIdBuilders.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { storedFlightCrashed } from './aircraftCrash.ts';
import {
  buildCanonicalCompletePayload,
  frozenMissionXpSeconds,
  recordMissionPrepareReady,
  recordSettlementRefused,
} from './completedFlightPriceInSave.ts';
import { readMissionAircraft } from './missionAircraft.ts';
import type { MissionAnswerLog } from './missionAnswerLog.ts';

interface MissionSettlementServices
  extends Pick<
      GameServerClient,
      'v1Caller' | 'pendingQueue' | 'operationFlights' | 'runDurableGameplayMutation' | 'pushPendingSettlementCount'
    >,
    Pick<SharedServices, 'save' | 'requestContext' | 'diagnostics' | 'pushToWindow'> {
  readonly missionTrace: MissionAnswerLog;
}

type SettlementChannel = 'v1:mission-prepare-complete' | 'v1:mission-prepare-status' | 'v1:mission-complete';

interface MissionSettlement {
  readonly handlers: Pick<PageCallHandlers, SettlementChannel>;
  readonly retryPrepare: RetrySender;
  readonly retryComplete: RetrySender;
}

type Prepared = MutationReplyData<'missionPrepareComplete'>;
type Completed = MutationReplyData<'missionComplete'>;

export const createMissionSettlement = (services: MissionSettlementServices): MissionSettlement => {
  const { v1Caller, pendingQueue, requestContext, missionTrace, pushToWindow } = services;
  const { getGameStateDb } = services.save;

  const prepare = (accountId: string, request: FlightPriceRequest): Promise<V1Result<Prepared>> =>
    services.runDurableGameplayMutation({
      type: 'PLAYER_FLIGHT_PREPARE',
      accountId,
      payload: request,
      operationId: wishIdBuilders.prepare(request.offer_token),
      send: async ({ id, payload }) => {
        const { offer_token: offerToken } = payload;
        const ask = () => v1Caller.mutate('missionPrepareComplete', payload, id);
        const answer = await missionTrace.preparation(offerToken, id, ask);
        const hasCrashed = answer.ok && storedFlightCrashed(getGameStateDb(), offerToken);
        const result = hasCrashed ? localFailure('FLIGHT_CRASHED', false) : answer;
        if (isRefused(result)) {
          pushToWindow('v1:mission-prepare-blocked', { offerToken, code: blockingCode(result) });
        }
        return result;
      },
      finalize: ({ offer_token: offerToken }, { settlement }) => {
        if (!recordMissionPrepareReady(getGameStateDb(), offerToken, settlement)) throw new Error('FLIGHT_CRASHED');
        pushToWindow('v1:mission-prepare-ready', { offerToken, settlement });
      },
      localFailureCode: 'LOCAL_MISSION_PREPARE_FINALIZE_FAILED',
    });

  const complete = (accountId: string, body: MutationBody<'missionComplete'>): Promise<V1Result<Completed>> =>
    services.runDurableGameplayMutation({
      type: 'PLAYER_FLIGHT_SETTLEMENT',
      accountId,
      payload: body,
      operationId: wishIdBuilders.complete(body.offer_token),
      send: async ({ id, payload }) => {
        services.pushPendingSettlementCount();
        const ask = () => v1Caller.mutate('missionComplete', payload, id);
        const result = await missionTrace.completion(payload.offer_token, id, ask);
        recordSettlement(id, result);
        if (isRefused(result)) {
          const code = blockingCode(result);
          // The refusal is stored, because a mission that still seemed ready to be paid could neither be completed nor given up.
          recordSettlementRefused(getGameStateDb(), payload.offer_token, code);
          pushToWindow('v1:mission-prepare-blocked', { offerToken: payload.offer_token, code });
        }
        return result;
      },
      finalize: ({ offer_token }, { settlement }) => {
        pendingQueue.remove(wishIdBuilders.accept(offer_token), 'permanent', 'MISSION_ENDED');
        // The mission stays in the save until the page has shown the pay. It is marked as paid, so that nobody settles it again.
        recordMissionPrepareReady(getGameStateDb(), offer_token, settlement, true);
      },
      localFailureCode: 'LOCAL_MISSION_COMPLETE_FINALIZE_FAILED',
    });

  const recordSettlement = (operation_id: string, result: V1Result<Completed>): void => {
    const db = getGameStateDb();
    const { instanceId } = readMissionAircraft(db, readLocalActiveMission(db)?.selectedAircraftId);
    const about = { aircraft_instance_id: instanceId, operation_id, worker_result: workerOutcome(result) };
    const { recordAircraftOperation } = services.diagnostics.aircraftAudit;
    if (!result.ok) recordAircraftOperation('PLAYER_MISSION_SETTLEMENT_REJECTED', about);
    else {
      const paid = { ...about, authoritative_amount: result.data.settlement };
      recordAircraftOperation('PLAYER_MISSION_SETTLEMENT_CONFIRMED', paid);
    }
  };

  /** Returns what the server needs to know of the flight, or the code that says why it can't be priced. */
  const readFlight = (input: MissionPrepareInput): { readonly payload: FlightPriceRequest } | { readonly code: string } => {
    const db = getGameStateDb();
    if (storedFlightCrashed(db, input.offerToken)) return { code: 'FLIGHT_CRASHED' };
    if (preservedMissionCrewBlock(db, input.offerToken)) return { code: 'CREW_INVALID' };
    const built = buildCanonicalCompletePayload(db, input);
    return built.ok ? built : { code: built.reason.toUpperCase() };
  };

  const prepareStatus = async (input: MissionPrepareInput): Promise<PrepareStatus> => {
    const flight = readFlight(input);
    if ('code' in flight) return blocked(flight.code);
    const id = wishIdBuilders.prepare(input.offerToken);
    // If the request is queued but not under way, the next retry sends it, and tells the page the result.
    if (pendingQueue.has(id) && !services.operationFlights.isRunning(id)) return preparing;
    const { accountId } = requestContext.capture();
    if (accountId === null) return blocked('UNAUTHORIZED');
    const result = await prepare(accountId, flight.payload);
    if (result.ok) return { state: 'READY', settlement: result.data.settlement, code: null };
    return isRefused(result) ? blocked(blockingCode(result)) : preparing;
  };

  return {
    handlers: {
      'v1:mission-prepare-complete': async (input) => {
        const flight = readFlight(input);
        if ('code' in flight) {
          return localFailure(flight.code === 'CREW_INVALID' ? 'CREW_SNAPSHOT_RECOVERY_REQUIRED' : flight.code, false);
        }
        const { accountId } = requestContext.capture();
        return accountId === null ? unconfirmed() : prepare(accountId, flight.payload);
      },
      'v1:mission-prepare-status': prepareStatus,
      'v1:mission-complete': async ({ offerToken, elapsedSec }) => {
        const db = getGameStateDb();
        if (storedFlightCrashed(db, offerToken)) return localFailure('FLIGHT_CRASHED', false);
        const seconds = elapsedSec === undefined ? undefined : frozenMissionXpSeconds(db, offerToken);
        if (elapsedSec !== undefined && seconds === undefined) return localFailure('COMPLETION_TIME_NOT_SAVED', true);
        const { accountId } = requestContext.capture();
        if (accountId === null) return unconfirmed();
        return complete(accountId, { offer_token: offerToken, ...(seconds !== undefined && { elapsed_sec: seconds }) });
      },
    },
    retryPrepare: async ({ id, accountId, payload }) => {
      const request = payload as FlightPriceRequest;
      const db = getGameStateDb();
      const isOver = readLocalActiveMission(db)?.token !== request.offer_token;
      // If the mission has ended or the aircraft has crashed, the flight must not be priced. Otherwise the server would reserve
      // the aircraft until the mission is completed, which never happens.
      if (isOver || storedFlightCrashed(db, request.offer_token)) {
        pendingQueue.remove(id, 'permanent', isOver ? 'MISSION_ENDED' : 'FLIGHT_CRASHED');
        return undefined;
      }
      return prepare(accountId, request);
    },
    retryComplete: ({ accountId, payload }) => complete(accountId, payload as MutationBody<'missionComplete'>),
  };
};

const preparing: PrepareStatus = { state: 'PREPARING', settlement: null, code: null };
const blocked = (code: string): PrepareStatus => ({ state: 'BLOCKED', settlement: null, code });
const isRefused = (result: V1Result): result is V1Failure => !result.ok && classifySettlementFailure(result) === 'permanent';
const blockingCode = ({ code, message }: V1Failure): string => serverFailureOf(message).code ?? code;
const unconfirmed = (): V1Failure => localFailure('ACCOUNT_ID_UNCONFIRMED', true);
