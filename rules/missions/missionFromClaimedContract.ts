/** Turns a competitive contract that the company has claimed into the mission that the player flies. */
import type { CompetitiveClaim } from '../records/competitiveContracts.ts';
import type { ActiveMission, CompetitiveContractFields } from '../records/mission.ts';
import { parseServerTimeMs } from '../times.ts';
import { COMPETITIVE_CATEGORY, ECONOMY_REBALANCE_EFFECTIVE_MS } from './baseRewardByAircraftCategory.ts';

/**
 * The contract supplies the route, the requirements and the listed pay; the claim supplies the
 * agreed pay, the token and the deadlines. `base_reward_override` goes into both `reward` and
 * `competitiveBaseRewardOverride`, so the two agree: a contract listed at 120,000 but claimed at
 * 119,000 pays 119,000.
 */
export const competitiveClaimToMission = (
  claim: CompetitiveClaim,
  aircraftId: number,
): ActiveMission & CompetitiveContractFields & { readonly isCompetitive: true } => {
  const { contract } = claim;
  // Joins the contract and the claim request, as in `competitive:c1:r1`, so that claiming the same
  // contract again under another request id gives a different mission id.
  const id = `competitive:${contract.contract_id}:${claim.claim_request_id}`;
  // Translates the class into the catalogue's spelling, such as `AIRLINER` into `Airliner`,
  // because fares and cash rates are looked up by that spelling.
  const category = COMPETITIVE_CATEGORY[contract.required_class];
  // `competitiveStartedAt` depends on the contract's status and not on the claim alone: a start
  // time in the claim is dropped while the status is anything but `STARTED`.
  return {
    id,
    offerId: id,
    title: `${contract.dep_icao} → ${contract.arr_icao}`,
    description: contract.template_id,
    departure: contract.dep_icao,
    arrival: contract.arr_icao,
    missionType: contract.mission_type,
    aircraftCategory: category,
    rewardCategory: category,
    reward: claim.base_reward_override,
    listedReward: contract.current_base_reward,
    selectedAircraftId: aircraftId,
    token: claim.token,
    expiresAt: claim.token_expires_at,
    isCompetitive: true,
    competitiveContractId: contract.contract_id,
    competitiveClaimRequestId: claim.claim_request_id,
    competitiveCreatedAt: contract.created_at,
    competitiveClaimedAt: claim.claimed_at,
    competitiveClaimedAircraftInstanceId: claim.claimed_aircraft_instance_id,
    competitiveDepartureDeadlineAt: claim.departure_deadline_at,
    competitiveClaimVisibleUntil: claim.claim_visible_until,
    competitiveStartedAt: contract.status === 'STARTED' ? claim.started_at : null,
    competitiveRequiredClass: contract.required_class,
    competitiveRequiredPax: contract.required_pax,
    competitiveRequiredCargoKg: contract.required_cargo_kg,
    competitiveReferenceAircraftId: contract.reference_aircraft_id,
    competitiveDistanceNm: contract.distance_nm,
    competitiveExpectedDurationSec: contract.expected_duration_sec,
    competitiveBaseReward: contract.base_reward,
    competitiveBaseRewardOverride: claim.base_reward_override,
    competitiveCompetitionMultiplier: contract.competition_multiplier,
    competitiveTemplateId: contract.template_id,
    competitiveGenerationVarsJson: contract.generation_vars_json,
  };
};

/**
 * Serves as both the normal load and the result. On a contract, a missing requirement counts as 0
 * and doesn't fall back to the normal load: a contract for 120 passengers without cargo gives 0 kg
 * and 120 passengers, even if the normal load is 5 and 5.
 */
interface Load {
  readonly cargoKg: number;
  readonly pax: number;
}

/** Returns the load that the aircraft has to carry: the contract's own load, or `normalLoad` on an ordinary mission. */
export const resolveMissionRequiredLoad = (
  mission: Pick<ActiveMission, 'isCompetitive' | 'competitiveRequiredCargoKg' | 'competitiveRequiredPax'>,
  normalLoad: Load,
): Load =>
  mission.isCompetitive
    ? { cargoKg: mission.competitiveRequiredCargoKg ?? 0, pax: mission.competitiveRequiredPax ?? 0 }
    : normalLoad;

/** Halves the experience for competitive contracts made since `ECONOMY_REBALANCE_EFFECTIVE_MS`. */
export const competitiveMissionXpBase = (
  mission: Pick<ActiveMission, 'isCompetitive' | 'competitiveCreatedAt'>,
  xpBase: number,
): number =>
  mission.isCompetitive && parseServerTimeMs(mission.competitiveCreatedAt ?? '') >= ECONOMY_REBALANCE_EFFECTIVE_MS
    ? Math.round(xpBase * 0.5)
    : xpBase;
