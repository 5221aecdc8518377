/** Calls for the player's own flights, from the offer to the pay, and for check rides and competitive contracts. */
import type { LandingGrade } from '../../rules/records/mission.ts';
import type { ChosenCoupons } from '../../rules/records/missionCoupons.ts';
import type { CrashEvidence, MissionCrashNotice } from '../../rules/records/missionCrash.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import type { MovementProjection } from '../../rules/records/movement.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import type { MissionAcceptanceState } from '../../rules/records/server/missionAcceptance.ts';
import type { OfferProposal } from '../../rules/records/server/missionCalls.ts';
import type { PlannedStep } from '../../rules/records/server/stepsAfterAnswer.ts';
import { absentOr, anyObject, anything, listOf, nullOr, number, shapeWithFields, text } from '../../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  declarePayloadType,
  noArguments,
  pushChannel,
  requestChannel,
  type UncheckedArgument,
} from '../channelDeclarations.ts';
import { declareServerAnswerType } from './declareServerAnswerType.ts';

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
export type OperationConfirmedByServer =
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

export interface PassedCheckRide {
  readonly offerToken: string;
  readonly result: ServerReplyData<'POST /v1/operations/check-ride/grant'>;
  readonly projection?: MovementProjection;
}

const takesToken = declareArguments<[offerToken: string]>(text);
const takesAircraft = declareArguments<[offerToken: string, aircraftLocalId: number]>(text, number);
const missionAircraft = shapeWithFields({ offerToken: text, aircraftLocalId: number });
const takesPrepareInput = declareArguments<[input: MissionPrepareInput]>(missionAircraft);
const takesContract = declareArguments<[contractId: string]>(text);
const takesRating = declareArguments<[ratingIndex: number]>(number);
const acceptanceState = declareAnswerType<MissionAcceptanceState>();

export const missionApiMembers = {
  missionSignOffers: requestChannel(
    'v1:mission-sign-offers',
    declareArguments<
      [depIcao: string, assignedAircraftLocalId: UncheckedArgument<number | null>, offers: readonly OfferProposal[]]
    >(text, anything, listOf(anyObject)),
    declareServerAnswerType<'POST /v1/missions/sign-offers'>(),
  ),
  missionConsumeItems: requestChannel(
    'v1:mission-consume-items',
    declareArguments<[offerToken: string, options: Partial<ChosenCoupons>]>(text, anyObject),
    declareServerAnswerType<'POST /v1/missions/consume-items'>(),
  ),
  missionAcceptWithItems: requestChannel(
    'v1:mission-accept-with-items',
    declareArguments<[input: UncheckedArgument<MissionAcceptanceInput>]>(anything),
    acceptanceState,
  ),
  missionAcceptanceStatus: requestChannel('v1:mission-acceptance-status', noArguments, acceptanceState),
  onMissionAcceptanceState: pushChannel('v1:mission-acceptance-state', declarePayloadType<[state: MissionAcceptanceState]>()),
  missionLeaseBind: requestChannel(
    'v1:mission-lease-bind',
    takesAircraft,
    declareServerAnswerType<'POST /v1/missions/lease-bind'>(),
  ),
  /** Marks the mission as departed. After that, its crew can't change any more. */
  missionCrewDeparture: requestChannel(
    'v1:mission-crew-departure',
    declareArguments<[input: MissionAircraft]>(missionAircraft),
    declareAnswerType<V1Result<DepartedMission>>(),
  ),

  missionPrepareComplete: requestChannel(
    'v1:mission-prepare-complete',
    takesPrepareInput,
    declareServerAnswerType<'POST /v1/missions/prepare-complete'>(),
  ),
  missionPrepareStatus: requestChannel('v1:mission-prepare-status', takesPrepareInput, declareAnswerType<PrepareStatus>()),
  onMissionPrepareReady: pushChannel(
    'v1:mission-prepare-ready',
    declarePayloadType<[prepared: { readonly offerToken: string; readonly settlement: ServerSettlement }]>(),
  ),
  onMissionPrepareBlocked: pushChannel(
    'v1:mission-prepare-blocked',
    declarePayloadType<[blocked: { readonly offerToken: string; readonly code: string }]>(),
  ),
  missionComplete: requestChannel(
    'v1:mission-complete',
    declareArguments<[input: { readonly offerToken: string; readonly elapsedSec?: number }]>(
      shapeWithFields({ offerToken: text }),
    ),
    declareServerAnswerType<'POST /v1/missions/complete'>(),
  ),

  missionCrash: requestChannel(
    'v1:mission-crash',
    declareArguments<[offerToken: string, aircraftLocalId: number, evidence: UncheckedArgument<CrashEvidence>]>(
      text,
      number,
      anything,
    ),
    declareServerAnswerType<'POST /v1/missions/fail'>(),
  ),
  /** Returns the notice about a crash that the player still has to confirm, or null when there is none. */
  missionCrashNotice: requestChannel('v1:mission-crash-notice', noArguments, declareAnswerType<MissionCrashNotice | null>()),
  acknowledgeMissionCrash: requestChannel('v1:mission-crash-ack', takesToken, declareAnswerType<void>()),
  missionLeaseAbandon: requestChannel(
    'v1:mission-lease-abandon',
    takesAircraft,
    declareServerAnswerType<'POST /v1/missions/lease-abandon'>(),
  ),
  onDurableGameplayCompleted: pushChannel(
    'v1:durable-gameplay-completed',
    declarePayloadType<[event: OperationConfirmedByServer]>(),
  ),

  checkRideOffer: requestChannel(
    'v1:check-ride-offer',
    takesRating,
    declareServerAnswerType<'POST /v1/missions/check-ride/offer'>(),
  ),
  checkRidePay: requestChannel(
    'v1:check-ride-pay',
    declareArguments<[ratingIndex: number, next?: PlannedStep]>(number, absentOr(nullOr(anyObject))),
    declareServerAnswerType<'POST /v1/operations/check-ride/pay'>(),
  ),
  checkRideGrant: requestChannel(
    'v1:check-ride-grant',
    declareArguments<[offerToken: string, flightSeconds: UncheckedArgument<number>]>(text, anything),
    declareServerAnswerType<'POST /v1/operations/check-ride/grant'>(),
  ),
  /**
   * Called when the server has granted the rating for a check ride only after the request was repeated. Otherwise the page gets
   * the answer from `checkRideGrant`.
   */
  onCheckRideGrantCompleted: pushChannel('v1:check-ride-grant-completed', declarePayloadType<[granted: PassedCheckRide]>()),

  competitiveContractsList: requestChannel(
    'v1:competitive-contracts-list',
    noArguments,
    declareServerAnswerType<'GET /v1/competitive-contracts'>(),
  ),
  competitiveActiveClaim: requestChannel(
    'v1:competitive-active-claim',
    noArguments,
    declareServerAnswerType<'GET /v1/competitive-contracts/active-claim'>(),
  ),
  competitiveContractClaim: requestChannel(
    'v1:competitive-contract-claim',
    declareArguments<[contractId: string, aircraftLocalId: number]>(text, number),
    declareServerAnswerType<'POST /v1/competitive-contracts/{contract_id}/claim'>(),
  ),
  competitiveContractStart: requestChannel(
    'v1:competitive-contract-start',
    takesContract,
    declareServerAnswerType<'POST /v1/competitive-contracts/{contract_id}/start'>(),
  ),
  competitiveContractAbandon: requestChannel(
    'v1:competitive-contract-abandon',
    takesContract,
    declareServerAnswerType<'POST /v1/competitive-contracts/{contract_id}/abandon'>(),
  ),
} as const;
