/**
 * Makes the server sign mission offers, and turns an accepted offer into the active mission. An offer is accepted only once, even
 * if answers are lost or the program is restarted.
 */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { MissionAcceptanceInput } from '../../bridge/v1/missions.ts';
import { buildSpentCoupons, type ChosenCoupons, type SpentCoupons } from '../../rules/records/missionCoupons.ts';
import type { PendingRequest } from '../../rules/records/server/callResult.ts';
import type { MissionAcceptanceState } from '../../rules/records/server/missionAcceptance.ts';
import { fieldsOf, textOrEmpty } from '../readUntypedValues.ts';
import { isGeneralCrewMission } from '../save/crewSnapshotInMission.ts';
import { readLocalActiveMission } from '../save/storedMission.ts';
import type { GameServerClient } from '../serverLink/gameServerClient.ts';
import {
  type AcceptancePayload,
  buildLeasedMissionAcceptanceBody,
  containsCoupons,
  type MissionAcceptanceTask,
  readCouponsOfAcceptance,
} from '../serverLink/missionAcceptance.ts';
import type { RetrySender } from '../serverLink/retryPendingOperations.ts';
import { V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import { localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import { buildOfferSignatureWishId, wishIdBuilders } from '../serverLink/wishIdBuilders.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import {
  type AcceptedMissionServices,
  createAcceptedMissionWriter,
  parseAcceptedMissionJson,
  readMissionUnderWay,
} from './acceptedMission.ts';
import { readMissionAircraft } from './missionAircraft.ts';
import type { MissionAnswerLog } from './missionAnswerLog.ts';

type ServerServices =
  'v1Caller' | 'pendingQueue' | 'runDurableMissionAcceptance' | 'discardEndedCheckRideAcceptances' | 'pushPendingSettlementCount';

interface MissionOfferServices
  extends AcceptedMissionServices,
    Pick<GameServerClient, ServerServices>,
    Pick<SharedServices, 'requestContext' | 'pushToWindow'> {
  readonly missionTrace: MissionAnswerLog;
  readonly accountRequests: () => readonly PendingRequest[];
}

type OfferChannel =
  'v1:mission-sign-offers' | 'v1:mission-consume-items' | 'v1:mission-accept-with-items' | 'v1:mission-acceptance-status';

interface MissionOffers {
  readonly handlers: Pick<PageCallHandlers, OfferChannel>;
  readonly retryAcceptance: RetrySender;
}

const disposals: ReadonlySet<string> = new Set([V1_MUTATIONS.sellAircraft, V1_MUTATIONS.returnLeasedAircraft]);

export const createMissionOfferHandlers = (services: MissionOfferServices): MissionOffers => {
  const { v1Caller, pendingQueue, requestContext, save, pushToWindow } = services;
  const persist = createAcceptedMissionWriter(services);

  /** Reserves the leased aircraft on the server, and spends the mission's coupons. Returns null when the mission has neither. */
  const consume: MissionAcceptanceTask['consume'] = (id, payload) => {
    if (payload.leased_aircraft_instance_id) {
      return v1Caller.mutate('missionLeaseBind', buildLeasedMissionAcceptanceBody(payload), id);
    }
    if (!containsCoupons(payload)) return null;
    return v1Caller.mutate('missionConsumeItems', { offer_token: payload.offer_token, ...readCouponsOfAcceptance(payload) }, id);
  };

  const accept = async (operationId: string, accountId: string, payload: AcceptancePayload): Promise<MissionAcceptanceState> => {
    const acceptance = { operationId, accountId, payload, persist, consume };
    let state: MissionAcceptanceState = await services.runDurableMissionAcceptance(acceptance);
    const stored = state.state === 'ACCEPTED' ? readLocalActiveMission(save.getGameStateDb()) : null;
    // The page gets the mission as it was stored, because only the stored one contains the crew.
    if (state.state === 'ACCEPTED' && stored?.token === payload.offer_token) {
      state = { ...state, missionJson: JSON.stringify(stored) };
    }
    services.pushPendingSettlementCount();
    if (state.state !== 'PENDING') pushToWindow('v1:mission-acceptance-state', state);
    return state;
  };

  const queuedAcceptance = (accountId: string) =>
    pendingQueue.listForAccount(accountId).find(({ type }) => type === 'MISSION_ACCEPTANCE');

  /**
   * Whether a request to sell or return the aircraft is unanswered. If the server agrees to it, no mission can depart with this
   * aircraft.
   */
  const isLeaving = (instanceId: string | null): boolean =>
    services
      .accountRequests()
      .some(({ endpoint, fingerprint }) => disposals.has(endpoint) && fingerprint?.endsWith(`:${instanceId}`));

  const acceptWithItems = async (given: unknown): Promise<MissionAcceptanceState> => {
    const input = fieldsOf(given) as Partial<MissionAcceptanceInput>;
    const missionId = textOrEmpty(input.missionId);
    const fail = (code: string, acceptanceId = ''): MissionAcceptanceState => ({
      state: 'FAILED',
      acceptanceId,
      missionId,
      code,
    });
    const { accountId } = requestContext.capture();
    if (accountId === null) return fail('UNAUTHORIZED');

    const payload: AcceptancePayload = {
      offer_token: textOrEmpty(input.offerToken),
      ...readCoupons(input),
      mission_id: missionId,
      mission_json: textOrEmpty(input.missionJson),
      progress_json: textOrEmpty(input.progressJson),
      underground_email_id: input.undergroundEmailId ?? null,
    };
    // A mission that can never be stored must not be queued, because it would keep the player from accepting any other.
    const mission = payload.offer_token && missionId ? parseAcceptedMissionJson(payload)?.mission : undefined;
    if (!mission) return fail('INVALID_ACCEPTANCE');

    const operationId = wishIdBuilders.accept(payload.offer_token);
    services.discardEndedCheckRideAcceptances();
    const queued = queuedAcceptance(accountId);
    if (queued && queued.id !== operationId) return fail('MISSION_ACCEPTANCE_IN_FLIGHT', operationId);

    const db = save.getGameStateDb();
    const { instanceId, isLeased, isOwned } = readMissionAircraft(db, mission.selectedAircraftId);
    const isGeneral = isGeneralCrewMission(mission);
    if (isGeneral && mission.selectedAircraftId && (!isOwned || isLeaving(instanceId))) {
      // This failure has the form of a refusal by the server, because the page translates such refusals for the player.
      const code = 'AIRCRAFT_NOT_AVAILABLE';
      return { state: 'FAILED', acceptanceId: operationId, missionId, code, message: JSON.stringify({ code }) };
    }
    const takesLeased = isLeased && isGeneral;
    if (takesLeased && !instanceId) return fail('AIRCRAFT_NOT_MIGRATED', operationId);
    const stored = readMissionUnderWay(db);
    if (stored && stored.token !== payload.offer_token) return fail('ACTIVE_MISSION_EXISTS', operationId);
    const leased = takesLeased && instanceId && { leased_aircraft_instance_id: instanceId };
    return accept(operationId, accountId, { ...payload, ...leased });
  };

  const acceptanceStatus = (): MissionAcceptanceState => {
    const { accountId } = requestContext.capture();
    if (accountId === null) return { state: 'NONE' };
    try {
      services.discardEndedCheckRideAcceptances();
      const queued = queuedAcceptance(accountId);
      if (queued)
        return { state: 'PENDING', acceptanceId: queued.id, missionId: textOrEmpty(fieldsOf(queued.payload).mission_id) };
      const mission = readMissionUnderWay(save.getGameStateDb());
      if (typeof mission?.id !== 'string' || typeof mission.token !== 'string') return { state: 'NONE' };
      const acceptanceId = wishIdBuilders.accept(mission.token);
      return { state: 'ACCEPTED', acceptanceId, missionId: mission.id, missionJson: JSON.stringify(mission) };
    } catch (error) {
      console.error('[v1:mission] acceptance status unknown', error);
      return { state: 'NONE' };
    }
  };

  return {
    handlers: {
      'v1:mission-sign-offers': async (dep_icao, aircraftId, offers) => {
        let assigned_aircraft_instance_id: string | null = null;
        if (typeof aircraftId === 'number') {
          assigned_aircraft_instance_id = readMissionAircraft(save.getGameStateDb(), aircraftId).instanceId;
          if (!assigned_aircraft_instance_id) {
            services.missionTrace.unlinked(aircraftId);
            return localFailure('AIRCRAFT_NOT_LINKED', false, `local aircraft ${aircraftId} has no server_instance_id`);
          }
        }
        const body = { dep_icao, assigned_aircraft_instance_id, offers };
        return services.missionTrace.signing(() => v1Caller.mutate('missionSignOffers', body, buildOfferSignatureWishId(body)));
      },
      'v1:mission-consume-items': async (offer_token, chosen) => {
        const body = { offer_token, ...readCoupons(chosen) };
        if (!containsCoupons(body)) return localFailure('NO_ITEMS', false);
        const send = () => v1Caller.mutate('missionConsumeItems', body, wishIdBuilders.consume(offer_token));
        return services.missionTrace.consumption(body, send);
      },
      'v1:mission-accept-with-items': acceptWithItems,
      'v1:mission-acceptance-status': acceptanceStatus,
    },
    retryAcceptance: async ({ id, accountId, payload }) => {
      await accept(id, accountId, payload as AcceptancePayload);
      return undefined;
    },
  };
};

const readCoupons = (input: Partial<ChosenCoupons>): SpentCoupons =>
  buildSpentCoupons((coupon) => textOrEmpty(input[`${coupon}ItemId`]) || null);
