/** Makes the game server pay the player for the flown part of a mission, before the server shuts down. */
import type { Database } from 'better-sqlite3';
import type { MaintenanceNotice, MaintenanceSettlementResult } from '../../bridge/serverShutdownAndFlightPay.ts';
import { canEventEndFlight } from '../../rules/flight/flightStage.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import type { RequestContext } from '../accountAndSaveOfRequest.ts';
import { storedFlightCrashed } from '../flight/aircraftCrash.ts';
import { buildCanonicalCompletePayload, buildPriceRequestWithSavedFleetAndStaff } from '../flight/completedFlightPriceInSave.ts';
import type { MissionSaveRequestsToPage } from '../flight/missionSaveRequestsToPage.ts';
import { isNumber } from '../readUntypedValues.ts';
import type { AccountSaveOwnership } from '../save/accountSaveOwnership.ts';
import { endStoredCheckRide } from '../save/checkRides.ts';
import type { CrewChangeQueue } from '../save/crewChangeQueue.ts';
import { isGeneralCrewMission } from '../save/crewSnapshotInMission.ts';
import type { SaveDatabaseAccess } from '../save/saveDatabaseAccess.ts';
import { preservedMissionCrewBlock, readStoredMissionCrewState, type StoredMission } from '../save/storedMission.ts';
import { recordOperationFailure } from '../serverLink/durableOperations.ts';
import type { GameServerClient } from '../serverLink/gameServerClient.ts';
import type { RetrySender } from '../serverLink/retryPendingOperations.ts';
import { wishIdBuilders } from '../serverLink/wishIdBuilders.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import {
  buildMaintenanceHistory,
  type EndedFlightPayRequest,
  finalizeMaintenanceMission,
  paidRouteShareOf,
} from './flightEndedByServerShutdown.ts';
import type { ServerShutdownListener } from './serverShutdownListener.ts';

interface FlightSettlementServices
  extends Pick<
      GameServerClient,
      'v1Caller' | 'pendingQueue' | 'operationFlights' | 'pushPendingSettlementCount' | 'discardEndedCheckRideAcceptances' | 'now'
    >,
    Pick<SharedServices, 'requestContext' | 'clock'> {
  readonly serverShutdown: Pick<ServerShutdownListener, 'hold' | 'controller'>;
  readonly save: Pick<SaveDatabaseAccess, 'getGameStateDb' | 'getFlightLogDb'>;
  readonly ownership: Pick<AccountSaveOwnership, 'ownsCanonicalSave'>;
  readonly missionCrewCoordinator: CrewChangeQueue;
  readonly missionCheckpoint: Pick<MissionSaveRequestsToPage, 'requestRendererMissionCheckpoint'>;
}

interface FlightSettlement {
  /** Rejects with a code when the flight can't be settled. */
  settleForServerMaintenance(notice: MaintenanceNotice, afterDeadline: boolean): Promise<MaintenanceSettlementResult>;
  readonly retrySenders: { readonly SERVER_MAINTENANCE_SETTLEMENT: RetrySender };
}

const outcome = (kind: MaintenanceSettlementResult['kind'], offerToken?: string): MaintenanceSettlementResult => ({
  kind,
  cash: 0,
  xp: 0,
  progressRatio: null,
  ...(offerToken && { offerToken }),
});

const isNotOpen = ({ code, message }: V1Failure): boolean =>
  code === 'INVALID_REQUEST' && message?.includes('MAINTENANCE_SETTLEMENT_NOT_OPEN') === true;

export const createFlightSettlement = (services: FlightSettlementServices): FlightSettlement => {
  const { v1Caller, pendingQueue, requestContext, missionCrewCoordinator, save, clock } = services;
  const { hold, controller } = services.serverShutdown;
  const isCancelled = () => controller.getState().cancelled;
  const readMission = () => readStoredMissionCrewState(save.getGameStateDb());
  const assertCurrent = (context: RequestContext): void => {
    if (!requestContext.isCurrent(context)) throw new Error('REQUEST_CONTEXT_CHANGED');
  };

  /**
   * Whether the server will never accept this settlement, because the shutdown for which it was made was called off or replaced
   * by another.
   */
  const isVoid = (failure: V1Failure, { revision }: EndedFlightPayRequest): boolean =>
    isNotOpen(failure) && (isCancelled() || controller.getState().notice?.revision !== revision);

  const sendServerMaintenanceSettlement = (id: string, payload: EndedFlightPayRequest): Promise<MaintenanceSettlementResult> =>
    services.operationFlights.run(id, async () => {
      const context = requestContext.capture();
      hold.account = context.accountId;
      const { local, ...body } = payload;
      const { offer_token } = payload;
      const reply = await v1Caller.mutate('missionMaintenanceComplete', body, id);
      assertCurrent(context);
      if (!reply.ok) {
        if (!isVoid(reply, payload)) {
          // A settlement that is refused for good is removed from the queue of operations. Otherwise it would block the
          // settlement of every later shutdown.
          recordOperationFailure(services, id, isNotOpen(reply) ? { ...reply, retryable: true } : reply);
          services.pushPendingSettlementCount();
          throw new Error(reply.code);
        }
        pendingQueue.remove(id, 'permanent', 'MAINTENANCE_CANCELLED_BEFORE_ADMISSION');
        services.pushPendingSettlementCount();
        return outcome('cancelled', offer_token);
      }
      await missionCrewCoordinator.run(() => {
        assertCurrent(context);
        finalizeMaintenanceMission(save.getGameStateDb(), save.getFlightLogDb(), payload, reply.data);
        hold.retiredToken = offer_token;
      });
      pendingQueue.remove(id);
      services.pushPendingSettlementCount();
      const { net_earned, xp_gained, player_xp_bonus = 0, discovery_xp = 0 } = reply.data.settlement;
      return {
        ...outcome('mission', offer_token),
        cash: net_earned,
        xp: xp_gained + player_xp_bonus + discovery_xp,
        progressRatio: paidRouteShareOf(reply.data),
      };
    });

  /** Sends this account's settlement that is still in the queue of operations. Returns null when there is none. */
  const settleQueued = async (accountId: string): Promise<MaintenanceSettlementResult | null> => {
    const queued = pendingQueue.listForAccount(accountId).find(({ type }) => type === 'SERVER_MAINTENANCE_SETTLEMENT');
    return queued ? sendServerMaintenanceSettlement(queued.id, queued.payload as EndedFlightPayRequest) : null;
  };

  const savePageMission = async (context: RequestContext): Promise<void> => {
    hold.isCheckpointPending = true;
    const saved = await services.missionCheckpoint.requestRendererMissionCheckpoint().finally(() => {
      hold.isCheckpointPending = false;
    });
    assertCurrent(context);
    if (!saved) throw new Error('MAINTENANCE_CHECKPOINT_FAILED');
  };

  /**
   * If the player has just completed the flight, waits for the server's answer. The flight might be paid after that, and need no
   * settlement.
   */
  const waitForReport = async (): Promise<void> => {
    const { mission } = readMission();
    const reportId = mission?.isCheckRide ? wishIdBuilders.checkRideGrant : wishIdBuilders.complete;
    // If the request to complete the flight is under way, `run` waits for its answer. Otherwise `run` returns at once.
    if (mission?.token) await services.operationFlights.run(reportId(mission.token), async () => undefined);
  };

  /** Gives up the settlement before anything was sent, because the shutdown has been called off. The flight goes on. */
  const callOff = (accountId: string): MaintenanceSettlementResult => {
    hold.account = accountId;
    return outcome('cancelled', readMission().mission?.token);
  };

  const dropCheckRide = (context: RequestContext, offerToken: string): Promise<MaintenanceSettlementResult> =>
    missionCrewCoordinator.run(() => {
      assertCurrent(context);
      const db = save.getGameStateDb();
      if (readMission().mission?.token !== offerToken || !endStoredCheckRide(db, offerToken)) throw new Error('MISSION_CHANGED');
      services.discardEndedCheckRideAcceptances();
      return outcome('checkride', offerToken);
    });

  return {
    settleForServerMaintenance: async ({ revision }, afterDeadline) => {
      const context = requestContext.capture();
      const { accountId } = context;
      if (accountId === null || !services.ownership.ownsCanonicalSave()) return outcome('none');
      const settled = await settleQueued(accountId);
      // If the save still has a mission after a queued settlement was sent, that mission hasn't been paid: it began after the
      // settled one, or the server didn't accept the settlement. So the mission is settled below.
      if (settled && (isCancelled() || !readMission().mission)) return settled;
      await waitForReport();
      assertCurrent(context);
      if (isCancelled()) return callOff(accountId);
      if (afterDeadline) return outcome('closed');

      // The page is only asked if there is a mission to save. Just after the program has started, the page couldn't answer yet.
      if (readMission().mission) await savePageMission(context);
      const stored = readMission();
      const { mission, phase } = stored;
      if (isCancelled()) return callOff(accountId);
      hold.account = accountId;
      if (!mission || !canEventEndFlight('shutdown', stored)) return outcome('none');
      if (mission.isCheckRide) return dropCheckRide(context, mission.token ?? '');
      // A competitive contract whose flight hasn't departed isn't settled: that would record a flight that never took place.
      if (phase === 'IDLE' && !isGeneralCrewMission(mission)) return outcome('none');
      const payload = buildPayload(save.getGameStateDb(), stored, revision, clock.now());
      const { local, ...mutationBody } = payload;
      const operation = pendingQueue.enqueue({
        id: wishIdBuilders.serverShutdown(revision, accountId),
        type: 'SERVER_MAINTENANCE_SETTLEMENT',
        accountId,
        payload,
        mutationBody,
      });
      services.pushPendingSettlementCount();
      return sendServerMaintenanceSettlement(operation.id, operation.payload);
    },
    retrySenders: {
      SERVER_MAINTENANCE_SETTLEMENT: async ({ id, payload }) => {
        const { phase, notice } = controller.getState();
        if (phase === 'failed' && notice) await controller.retry();
        else if (phase !== 'settling') {
          controller.reportRecovery(await sendServerMaintenanceSettlement(id, payload as EndedFlightPayRequest));
        }
        return undefined;
      },
    },
  };
};

const readAircraft = (db: Database, id: number) =>
  db
    .prepare<[number], Pick<OwnedAircraftRow, 'aircraft_id' | 'registration'>>(
      'SELECT aircraft_id, registration FROM owned_aircraft WHERE id = ?',
    )
    .get(id);

/** Builds the request for the pay. Throws the reason when the flight can't be paid. */
const buildPayload = (db: Database, stored: StoredMission, revision: number, now: number): EndedFlightPayRequest => {
  const { mission, phase, progress } = stored;
  const { token: offerToken, selectedAircraftId: aircraftLocalId, copilotHiredId } = mission ?? {};
  if (!mission || !offerToken || !isNumber(aircraftLocalId)) throw new Error('MAINTENANCE_MISSION_IDENTITY_MISSING');
  const { aiProgressBlockedByInvalidResume, flightValidation, rewardTiming } = progress ?? {};
  const hasFailed = aiProgressBlockedByInvalidResume || flightValidation?.invalidated;
  const isExcluded =
    storedFlightCrashed(db, offerToken) ||
    preservedMissionCrewBlock(db, offerToken) ||
    (hasFailed && canEventEndFlight('jump', stored));
  if (isExcluded) throw new Error('MAINTENANCE_FLIGHT_NOT_ELIGIBLE');

  const { settledSec, elapsedSec } = rewardTiming?.xpTiming ?? {};
  const seconds = Math.max(0, Math.floor(settledSec ?? elapsedSec ?? 0));
  const flown = {
    offerToken,
    aircraftLocalId,
    copilotHiredId: copilotHiredId ?? null,
    airborneSec: seconds,
    blockSec: seconds,
    xpElapsedSec: seconds,
  };
  const built = phase === 'IDLE' ? buildPriceRequestWithSavedFleetAndStaff(db, flown) : buildCanonicalCompletePayload(db, flown);
  if (!built.ok) throw new Error(built.reason);
  const aircraft = readAircraft(db, aircraftLocalId);
  if (!aircraft) throw new Error('MAINTENANCE_AIRCRAFT_MISSING');
  const hasTakenOff = phase !== 'IDLE' && phase !== 'AT_DEPARTURE';
  const createdAt = new Date(now).toISOString().replace('T', ' ').slice(0, 19);
  return {
    ...built.payload,
    revision,
    position: (hasTakenOff && flightValidation?.lastNormalPosition) || null,
    local: buildMaintenanceHistory(offerToken, mission, aircraft, createdAt),
  };
};
