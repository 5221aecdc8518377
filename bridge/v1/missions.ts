/** Calls for the player's own flights, from the offer to the pay, and for check rides and competitive contracts. */
import type { LandingGrade } from '../../rules/records/mission.ts';
import type { ChosenCoupons } from '../../rules/records/missionCoupons.ts';
import type { CrashEvidence, MissionCrashNotice } from '../../rules/records/missionCrash.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import type { MovementProjection } from '../../rules/records/movement.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import type { MissionAcceptanceState } from '../../rules/records/server/missionAcceptance.ts';
import type { OfferProposal } from '../../rules/records/server/missionCalls.ts';
import type { V1Result } from '../../rules/records/server/result.ts';
import type { PlannedStep } from '../../rules/records/server/stepsAfterAnswer.ts';
import { anything, nullable, number, optional, record, recordList, recordWith, text } from '../checks.ts';
import { answersWith, carriesPayload, noArguments, push, request, takesArguments, type UncheckedArgument } from '../table.ts';
import { serverAnswer } from './serverAnswer.ts';

export interface MissionAcceptanceInput extends ChosenCoupons {
  readonly offerToken: string;
  readonly missionId: string;
  /** The JSON of an `ActiveMission`. */
  readonly missionJson: string;
  /** The JSON of a `StoredMissionProgress`. */
  readonly progressJson: string;
  readonly undergroundEmailId: number | null;
}

interface MissionAircraft {
  readonly offerToken: string;
  readonly aircraftLocalId: number;
}

/** The page's data on a landed flight. Where the save has a value of its own, the main process uses the save's value. */
export interface MissionPrepareInput extends MissionAircraft {
  readonly copilotHiredId: number | null;
  readonly timePolicy?: 'COMPLETE_CLICK_V1';
  readonly airborneSec?: number;
  readonly blockSec?: number;
  readonly xpElapsedSec?: number;
  readonly landingGrade?: LandingGrade;
}

/** Whether the server has worked out the pay of a flight. */
export type PrepareStatus =
  | { readonly state: 'READY'; readonly settlement: ServerSettlement; readonly code: null }
  | { readonly state: 'PREPARING'; readonly settlement: null; readonly code: null }
  | { readonly state: 'BLOCKED'; readonly settlement: null; readonly code: string };

export interface DepartedMission {
  readonly missionJson: string;
  readonly phase: 'AT_DEPARTURE';
  readonly progressJson: string | null;
}

/** An operation that is repeated until the server answers, and that has now succeeded. */
export type EndedMissionOperation =
  | {
      readonly kind: 'MISSION_CRASH';
      /** The notice about the crash. Null when the player has already confirmed it, or flies another mission by now. */
      readonly notice: MissionCrashNotice | null;
      readonly result: ServerReplyData<'POST /v1/missions/fail'>;
    }
  | {
      readonly kind: 'LEASE_ABANDON';
      readonly offerToken: string;
      readonly result: ServerReplyData<'POST /v1/missions/lease-abandon'>;
    }
  | {
      readonly kind: 'COMPETITIVE_ABANDON';
      readonly contractId: string;
      readonly result: ServerReplyData<'POST /v1/competitive-contracts/{contract_id}/abandon'>;
    }
  | {
      readonly kind: 'USED_MARKET_PURCHASE';
      readonly listingId: number;
      readonly requestId?: string;
      readonly result: ServerReplyData<'POST /v1/market/used/purchase'>;
    };

export interface GrantedCheckRide {
  readonly offerToken: string;
  readonly result: ServerReplyData<'POST /v1/operations/check-ride/grant'>;
  readonly projection?: MovementProjection;
}

const takesToken = takesArguments<[offerToken: string]>(text);
const takesAircraft = takesArguments<[offerToken: string, aircraftLocalId: number]>(text, number);
const missionAircraft = recordWith({ offerToken: text, aircraftLocalId: number });
const takesPrepareInput = takesArguments<[input: MissionPrepareInput]>(missionAircraft);
const takesContract = takesArguments<[contractId: string]>(text);
const takesRating = takesArguments<[ratingIndex: number]>(number);
const acceptanceState = answersWith<MissionAcceptanceState>();

export const missionApiMembers = {
  missionSignOffers: request(
    'v1:mission-sign-offers',
    takesArguments<
      [depIcao: string, assignedAircraftLocalId: UncheckedArgument<number | null>, offers: readonly OfferProposal[]]
    >(text, anything, recordList),
    serverAnswer<'POST /v1/missions/sign-offers'>(),
  ),
  missionConsumeItems: request(
    'v1:mission-consume-items',
    takesArguments<[offerToken: string, options: Partial<ChosenCoupons>]>(text, record),
    serverAnswer<'POST /v1/missions/consume-items'>(),
  ),
  missionAcceptWithItems: request(
    'v1:mission-accept-with-items',
    takesArguments<[input: UncheckedArgument<MissionAcceptanceInput>]>(anything),
    acceptanceState,
  ),
  missionAcceptanceStatus: request('v1:mission-acceptance-status', noArguments, acceptanceState),
  onMissionAcceptanceState: push('v1:mission-acceptance-state', carriesPayload<[state: MissionAcceptanceState]>()),
  missionLeaseBind: request('v1:mission-lease-bind', takesAircraft, serverAnswer<'POST /v1/missions/lease-bind'>()),
  /** Marks the mission as departed. After that, its crew can't change any more. */
  missionCrewDeparture: request(
    'v1:mission-crew-departure',
    takesArguments<[input: MissionAircraft]>(missionAircraft),
    answersWith<V1Result<DepartedMission>>(),
  ),

  missionPrepareComplete: request(
    'v1:mission-prepare-complete',
    takesPrepareInput,
    serverAnswer<'POST /v1/missions/prepare-complete'>(),
  ),
  missionPrepareStatus: request('v1:mission-prepare-status', takesPrepareInput, answersWith<PrepareStatus>()),
  onMissionPrepareReady: push(
    'v1:mission-prepare-ready',
    carriesPayload<[prepared: { readonly offerToken: string; readonly settlement: ServerSettlement }]>(),
  ),
  onMissionPrepareBlocked: push(
    'v1:mission-prepare-blocked',
    carriesPayload<[blocked: { readonly offerToken: string; readonly code: string }]>(),
  ),
  missionComplete: request(
    'v1:mission-complete',
    takesArguments<[input: { readonly offerToken: string; readonly elapsedSec?: number }]>(recordWith({ offerToken: text })),
    serverAnswer<'POST /v1/missions/complete'>(),
  ),

  missionCrash: request(
    'v1:mission-crash',
    takesArguments<[offerToken: string, aircraftLocalId: number, evidence: UncheckedArgument<CrashEvidence>]>(
      text,
      number,
      anything,
    ),
    serverAnswer<'POST /v1/missions/fail'>(),
  ),
  /** Returns the notice about a crash that the player still has to confirm, or null when there is none. */
  missionCrashNotice: request('v1:mission-crash-notice', noArguments, answersWith<MissionCrashNotice | null>()),
  acknowledgeMissionCrash: request('v1:mission-crash-ack', takesToken, answersWith<void>()),
  missionLeaseAbandon: request('v1:mission-lease-abandon', takesAircraft, serverAnswer<'POST /v1/missions/lease-abandon'>()),
  onDurableGameplayCompleted: push('v1:durable-gameplay-completed', carriesPayload<[event: EndedMissionOperation]>()),

  checkRideOffer: request('v1:check-ride-offer', takesRating, serverAnswer<'POST /v1/missions/check-ride/offer'>()),
  checkRidePay: request(
    'v1:check-ride-pay',
    takesArguments<[ratingIndex: number, next?: PlannedStep]>(number, optional(nullable(record))),
    serverAnswer<'POST /v1/operations/check-ride/pay'>(),
  ),
  checkRideGrant: request(
    'v1:check-ride-grant',
    takesArguments<[offerToken: string, flightSeconds: UncheckedArgument<number>]>(text, anything),
    serverAnswer<'POST /v1/operations/check-ride/grant'>(),
  ),
  /**
   * Called when the server has granted the rating for a check ride only after the request was repeated. Otherwise the page gets
   * the answer from `checkRideGrant`.
   */
  onCheckRideGrantCompleted: push('v1:check-ride-grant-completed', carriesPayload<[granted: GrantedCheckRide]>()),

  competitiveContractsList: request(
    'v1:competitive-contracts-list',
    noArguments,
    serverAnswer<'GET /v1/competitive-contracts'>(),
  ),
  competitiveActiveClaim: request(
    'v1:competitive-active-claim',
    noArguments,
    serverAnswer<'GET /v1/competitive-contracts/active-claim'>(),
  ),
  competitiveContractClaim: request(
    'v1:competitive-contract-claim',
    takesArguments<[contractId: string, aircraftLocalId: number]>(text, number),
    serverAnswer<'POST /v1/competitive-contracts/{contract_id}/claim'>(),
  ),
  competitiveContractStart: request(
    'v1:competitive-contract-start',
    takesContract,
    serverAnswer<'POST /v1/competitive-contracts/{contract_id}/start'>(),
  ),
  competitiveContractAbandon: request(
    'v1:competitive-contract-abandon',
    takesContract,
    serverAnswer<'POST /v1/competitive-contracts/{contract_id}/abandon'>(),
  ),
} as const;
