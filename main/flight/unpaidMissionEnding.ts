/** Ends flights without pay: after a crash, or when the player gives up the mission. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { EconomyMirror } from '../mirror/economyMirror.ts';
import { clearMatchingActiveMission, isReadyMatchingActiveMission, readStoredMissionCrewState } from '../save/storedMission.ts';
import type { GameServerClient } from '../serverLink/gameServerClient.ts';
import type { RetrySender } from '../serverLink/retryPendingOperations.ts';
import type { MutationBody, MutationReplyData } from '../serverLink/serverCalls.ts';
import { impossibleNowFailure, localFailure, signedOutFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import { wishIdBuilders } from '../serverLink/wishIdBuilders.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import {
  type AircraftCrashReport,
  acknowledgeCrashNotice,
  finalizeMissionCrash,
  readCrashNoticeToShow,
  sanitizeCrashEvidence,
} from './endMissionAfterAircraftCrash.ts';
import { readMissionAircraft } from './missionAircraft.ts';

interface UnpaidMissionEndingServices
  extends Pick<GameServerClient, 'v1Caller' | 'pendingQueue' | 'runDurableGameplayMutation' | 'pushPendingSettlementCount'>,
    Pick<EconomyMirror, 'applyEconomyMirrorOutcome'>,
    Pick<SharedServices, 'save' | 'requestContext' | 'pushToWindow'> {
  /** Whether the save agrees with the server, and belongs to the account that is signed in. */
  readonly ownsCurrentSave: () => boolean;
}

type EndChannel = 'v1:mission-crash' | 'v1:mission-crash-notice' | 'v1:mission-crash-ack' | 'v1:mission-lease-abandon';

interface MissionEnds {
  readonly handlers: Pick<PageCallHandlers, EndChannel>;
  readonly retryCrash: RetrySender;
  readonly retryLeaseAbandon: RetrySender;
}

export const createUnpaidMissionEnding = (services: UnpaidMissionEndingServices): MissionEnds => {
  const { v1Caller, pendingQueue, requestContext, pushToWindow, ownsCurrentSave } = services;
  const { getGameStateDb } = services.save;

  const reportCrash = (accountId: string, report: AircraftCrashReport): Promise<V1Result<MutationReplyData<'missionCrash'>>> => {
    const { offer_token, aircraft_instance_id } = report;
    return services.runDurableGameplayMutation({
      type: 'MISSION_CRASH',
      accountId,
      payload: report,
      operationId: wishIdBuilders.missionCrash(accountId, offer_token, aircraft_instance_id),
      mutationBody: { offer_token, aircraft_instance_id },
      send: ({ id }) => v1Caller.mutate('missionCrash', { offer_token, aircraft_instance_id }, id),
      finalize: (payload, result) => {
        if (services.applyEconomyMirrorOutcome(result.economy) === 'failed') throw new Error('CRASH_ECONOMY_PROJECTION_FAILED');
        const notice = finalizeMissionCrash(getGameStateDb(), payload, result);
        pushToWindow('v1:durable-gameplay-completed', { kind: 'MISSION_CRASH', notice, result });
      },
      localFailureCode: 'LOCAL_MISSION_CRASH_FINALIZE_FAILED',
    });
  };

  type Abandoned = MutationBody<'missionLeaseAbandon'>;
  const abandonLease = async (
    accountId: string,
    payload: Abandoned,
  ): Promise<V1Result<MutationReplyData<'missionLeaseAbandon'>>> => {
    const { offer_token: offerToken, aircraft_instance_id } = payload;
    const operationId = wishIdBuilders.leaseAbandon(accountId, offerToken, aircraft_instance_id);
    if (isReadyMatchingActiveMission(getGameStateDb(), offerToken)) {
      const code = 'OFFER_ALREADY_SETTLED';
      pendingQueue.remove(operationId, 'permanent', code);
      services.pushPendingSettlementCount();
      return { ...impossibleNowFailure('CONFLICT'), message: JSON.stringify({ code }) };
    }
    return services.runDurableGameplayMutation({
      operationId,
      type: 'MISSION_LEASE_ABANDON',
      accountId,
      payload,
      send: (operation) => v1Caller.mutate('missionLeaseAbandon', operation.payload, operation.id),
      finalize: () => {
        pendingQueue.remove(wishIdBuilders.accept(offerToken), 'permanent', 'MISSION_ENDED');
        clearMatchingActiveMission(getGameStateDb(), { kind: 'offer', value: offerToken });
      },
      localFailureCode: 'LOCAL_LEASE_ABANDON_FINALIZE_FAILED',
    });
  };

  return {
    handlers: {
      'v1:mission-crash': async (offer_token, aircraftLocalId, evidence) => {
        if (!ownsCurrentSave()) return localFailure('ACCOUNT_ID_UNCONFIRMED', true);
        const { accountId } = requestContext.capture();
        if (accountId === null) return signedOutFailure();
        const db = getGameStateDb();
        const { instanceId } = readMissionAircraft(db, aircraftLocalId);
        if (!instanceId) return localFailure('AIRCRAFT_NOT_MIGRATED', false);
        const { mission, progress } = readStoredMissionCrewState(db);
        const isIt = mission?.token === offer_token && mission.selectedAircraftId === aircraftLocalId && !mission.isCheckRide;
        const hasCrashed = progress?.landingDetection?.crashDetected && !isReadyMatchingActiveMission(db, offer_token);
        if (!isIt || !hasCrashed) return impossibleNowFailure('CRASH_MISSION_CHANGED');
        return reportCrash(accountId, {
          offer_token,
          aircraft_instance_id: instanceId,
          missionJson: JSON.stringify(mission),
          evidence: sanitizeCrashEvidence(evidence),
        });
      },
      'v1:mission-crash-notice': () => (ownsCurrentSave() ? readCrashNoticeToShow(getGameStateDb()) : null),
      'v1:mission-crash-ack': (offerToken) => {
        if (!ownsCurrentSave()) throw new Error('ACCOUNT_ID_UNCONFIRMED');
        acknowledgeCrashNotice(getGameStateDb(), offerToken);
      },
      'v1:mission-lease-abandon': async (offer_token, aircraftLocalId) => {
        const { instanceId } = readMissionAircraft(getGameStateDb(), aircraftLocalId);
        if (!instanceId) return localFailure('AIRCRAFT_NOT_MIGRATED', false);
        const { accountId } = requestContext.capture();
        if (accountId === null) return signedOutFailure();
        return abandonLease(accountId, { offer_token, aircraft_instance_id: instanceId });
      },
    },
    retryCrash: ({ accountId, payload }) => reportCrash(accountId, payload as AircraftCrashReport),
    retryLeaseAbandon: async ({ accountId, payload }) => {
      const abandoned = payload as Abandoned;
      const result = await abandonLease(accountId, abandoned);
      if (result.ok) {
        const news = { kind: 'LEASE_ABANDON', offerToken: abandoned.offer_token, result: result.data } as const;
        pushToWindow('v1:durable-gameplay-completed', news);
      }
      return result;
    },
  };
};
