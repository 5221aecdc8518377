/** Lets a company claim a contract, start its flight, or give the contract back. */

import { randomUUID } from 'node:crypto';
import { reputationAfterChange } from '../../rules/company/reputation.ts';
import { isWornOut } from '../../rules/fleet/aircraftLifetimeAndSellPrice.ts';
import { competitiveEligibilityReason, contractRequirementsOf } from '../../rules/missions/aircraftUnsuitableForContract.ts';
import { cashRewardPolicyAt } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { pickBestDispatcherClient } from '../../rules/missions/bestDispatcherForMission.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { CompetitiveClaim, CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import type { EndpointContext, ServerStateAndServices } from '../endpointDefinition.ts';
import { findReadyAircraft, isAircraftInUse } from '../fleet/fleet.ts';
import { releaseReservedAircraft } from '../flight/acceptOrAbandonMission.ts';
import { getDispatcherNameAndSkills } from '../flight/issueOfferProposedByClient.ts';
import { issueSignedOffer, type Offer } from '../flight/offers.ts';
import { conflict, refuseIfMissing, tooEarlyRequest } from '../refusals.ts';
import { findRewardFactors } from '../rewardMultiplierEvents.ts';
import { staffOf } from '../staff/staffMembers.ts';
import { type BoardContract, type ContractClaim, findContract, isContractOpen, updateBoard } from './board.ts';
import { type ClaimedContract, findClaimedContract, giveBackContract } from './claimedContract.ts';

/** How long a company has to depart after it has claimed a contract. The texts of the game name these 30 minutes, too. */
const DEPARTURE_MS = 1_800_000;
const DAY_MS = 86_400_000;

export const toCompetitiveClaim = ({ shown, claim }: ClaimedContract): CompetitiveClaim => ({
  contract: shown,
  claim_request_id: claim.claimId,
  token: claim.token,
  token_expires_at: claim.tokenExpiresAt,
  claimed_at: claim.claimedAt,
  claimed_aircraft_instance_id: claim.aircraftId,
  departure_deadline_at: claim.deadlineAt,
  claim_visible_until: claim.deadlineAt,
  base_reward_override: claim.reward,
  started_at: claim.startedAt,
});

const mayFly = (type: CatalogueAircraft, contract: CompetitiveContract): boolean =>
  competitiveEligibilityReason({ ...contractRequirementsOf(contract), aircraft: type }) === null;

type Claimant = Pick<ContractClaim, 'userId' | 'aircraftId'> & {
  readonly companyName: string | null;
  readonly nickname: string | null;
};

export const storeClaim = (context: ServerStateAndServices, contract: BoardContract, claimant: Claimant): ClaimedContract => {
  const { shown } = contract;
  const { companyName, nickname, ...claim } = claimant;
  const deadlineAt = new Date(context.now + DEPARTURE_MS).toISOString();
  const held = Object.assign(contract, {
    claim: {
      ...claim,
      claimId: randomUUID(),
      claimedAt: context.time,
      deadlineAt,
      reward: shown.current_base_reward,
      token: '',
      tokenExpiresAt: deadlineAt,
      startedAt: null,
      offerId: null,
    },
  });
  shown.status = 'CLAIMED';
  shown.claim_visible_until = deadlineAt;
  shown.claimant_company_name = companyName;
  shown.claimant_nickname = nickname;
  context.announce('competitive_contract_claimed', {
    contract_id: contract.contract_id,
    claim_visible_until: deadlineAt,
    claimant_company_name: companyName,
    claimant_nickname: nickname,
  });
  return held;
};

/**
 * Claims the contract for the company. Player and aircraft can be anywhere at that moment, but have to depart within half an
 * hour.
 */
export const claimContract = (context: EndpointContext, contractId: string, aircraftId: string): CompetitiveClaim => {
  updateBoard(context);
  const { account, reference, now } = context;
  const contract = refuseIfMissing(findContract(context, contractId));
  if (findClaimedContract(context)) throw conflict('MISSION_IN_PROGRESS');
  if (contract.claim) throw conflict('ALREADY_CLAIMED');
  if (!isContractOpen(contract, now)) throw conflict('CONTRACT_EXPIRED');
  const aircraft = findReadyAircraft(context, aircraftId);
  const type = reference.aircraft.getById(aircraft.aircraft_type_id);
  if (!type || isWornOut(aircraft) || !mayFly(type, contract.shown)) throw conflict('AIRCRAFT_INELIGIBLE');

  const { userId, companyName, nickname } = account;
  const held = storeClaim(context, contract, { userId, aircraftId, companyName, nickname });
  // This token only proves the claim. At the departure, the company gets another token, with which it can collect the pay.
  held.claim.token = signFlight(context, held, 'CANCELLED').token;
  return toCompetitiveClaim(held);
};

const signFlight = (context: EndpointContext, { shown, claim }: ClaimedContract, status?: Offer['status']) => {
  const { game, reference, now, world } = context;
  const type = reference.aircraft.getById(shown.reference_aircraft_id);
  const share = shown.required_pax
    ? shown.required_pax / (type?.max_pax || 1)
    : (shown.required_cargo_kg ?? 0) / (type?.cargo_capacity_kg || 1);
  const best = pickBestDispatcherClient(staffOf(game, reference));
  const terms = {
    scope: 'competitive' as const,
    dep_icao: shown.dep_icao,
    arr_icao: shown.arr_icao,
    distance_nm: shown.distance_nm,
    mission_type: shown.mission_type,
    load_factor: Math.min(1, share),
    variation: 1,
    cash_policy_version: cashRewardPolicyAt(now),
    dispatcher: best && getDispatcherNameAndSkills(best),
    event: findRewardFactors(world.rewardEvents, 'global', shown.mission_type, now),
    contract: { contract_id: shown.contract_id, created_at: shown.created_at, base_reward: claim.reward },
  };
  return issueSignedOffer(context, terms, status);
};

export const startContractFlight = (context: EndpointContext, contractId: string): CompetitiveClaim => {
  const { game, now, time } = context;
  const held = findClaimedContract(context);
  if (held?.contract_id !== contractId) throw conflict('DEADLINE_PASSED');
  if (held.claim.startedAt) return toCompetitiveClaim(held);
  if (Date.parse(held.claim.deadlineAt) <= now) throw conflict('DEADLINE_PASSED');
  const { dep_icao } = held.shown;
  const aircraft = game.aircraft.find(({ instance_id }) => instance_id === held.claim.aircraftId);
  // After `tooEarlyRequest`, the client asks again until player and aircraft are ready. After a final refusal, it would give up.
  const isReady = aircraft?.location_icao === dep_icao && !isAircraftInUse(game, aircraft);
  if (!isReady || game.company.current_airport_icao !== dep_icao) throw tooEarlyRequest();

  held.claim.startedAt = time;
  const { offer_id, token } = signFlight(context, held);
  held.claim.offerId = offer_id;
  held.claim.token = token;
  held.claim.tokenExpiresAt = new Date(now + DAY_MS).toISOString();
  held.shown.status = 'STARTED';
  context.announce('competitive_contract_started', { contract_id: contractId });
  return toCompetitiveClaim(held);
};

/** Gives the contract back, which costs reputation. */
export const abandonContract = (context: EndpointContext, contractId: string): CompetitiveContract | null => {
  const { economy } = context.game;
  const held = findClaimedContract(context);
  if (held?.contract_id === contractId) {
    economy.reputation = reputationAfterChange(economy.reputation, -1);
    // Otherwise the lease of the aircraft would never end, and would cost nothing.
    if (held.claim.offerId) releaseReservedAircraft(context, { offer_id: held.claim.offerId });
  }
  return giveBackContract(context, contractId);
};
