/** Checks whether the player can fly an offer from the board, and signs it. */
import { journeyNm } from '../../rules/airports/travel.ts';
import { isWornOut } from '../../rules/fleet/aircraftLifetimeAndSellPrice.ts';
import { distanceNm } from '../../rules/flight/greatCircle.ts';
import { cashRewardPolicyAt } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { isDispatcherWithinRadius, pickBestDispatcherClient } from '../../rules/missions/bestDispatcherForMission.ts';
import { canCarry } from '../../rules/missions/passengerAndCargoCapacity.ts';
import { type DispatcherSnapshot, type MissionType, missionTypes } from '../../rules/records/mission.ts';
import type { OfferProposal, SignedOffer } from '../../rules/records/server/missionCalls.ts';
import { employeeSkillValue } from '../../rules/staff/skillEffectByLevelAndTier.ts';
import { findClaimedContract } from '../contracts/claimedContract.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { findReadyAircraft, isFlownByHiredCrew } from '../fleet/fleet.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';
import { findRewardFactors } from '../rewardMultiplierEvents.ts';
import { type StaffMember, staffOf } from '../staff/staffMembers.ts';
import { issueSignedOffer } from './offers.ts';

/** The client's distance can differ from the server's by this much, because the client rounds coordinates differently. */
const DISTANCE_TOLERANCE_NM = 2;

/** Throws unless player and aircraft are ready at the departure airport. */
export const checkReadyForDeparture = (
  context: EndpointContext,
  departure: string,
  aircraftId: string | null,
  types: readonly MissionType[],
) => {
  const { game, reference } = context;
  const at = refuseIfMissing(game.company.current_airport_icao, 'LOCATION_UNKNOWN');
  if (at !== departure) throw conflict('WRONG_LOCATION', { at, departure_icao: departure });
  if (findClaimedContract(context)) throw conflict('MISSION_IN_PROGRESS');
  if (aircraftId === null) return;
  if (isFlownByHiredCrew(game, aircraftId)) throw conflict('AIRCRAFT_IN_AI_MISSION');
  const aircraft = findReadyAircraft(context, aircraftId);
  const { location_icao } = aircraft;
  if (location_icao !== departure) throw conflict('AIRCRAFT_NOT_AT_DEPARTURE', { location_icao });
  const type = reference.aircraft.getById(aircraft.aircraft_type_id);
  if (!type || isWornOut(aircraft) || !types.every((missionType) => canCarry(type, missionType))) {
    throw conflict('AIRCRAFT_INELIGIBLE');
  }
};

export const getDispatcherNameAndSkills = (dispatcher: StaffMember): DispatcherSnapshot => {
  const { skills, grade, current_level, enhancement_tier, server_instance_id, name, name_kr, name_jp } = dispatcher;
  const known = skills.flatMap((skill) => (skill.skill_id ? [{ ...skill, skill_id: skill.skill_id }] : []));
  return {
    instance_id: server_instance_id ?? '',
    name,
    name_kr,
    name_jp: name_jp ?? null,
    member: {
      grade,
      level: current_level,
      tier: enhancement_tier,
      skills: known.map(({ skill_id }) => skill_id),
      skill_values: Object.fromEntries(known.map(({ skill_id }) => [skill_id, employeeSkillValue(dispatcher, skill_id)])),
      skill_grades: Object.fromEntries(known.map(({ skill_id, enhancement_grade }) => [skill_id, enhancement_grade ?? grade])),
    },
  };
};

const between = (lowest: number, value: number, highest: number): number => Math.min(highest, Math.max(lowest, value));

/** Signs the offer that the client proposes. Returns null when no such flight is possible. */
export const issueOfferProposedByClient = (
  context: EndpointContext,
  departure: string,
  proposal: OfferProposal,
): SignedOffer | null => {
  const { game, reference, now, world } = context;
  const { mission_type, load_factor, variation } = proposal;
  const from = reference.airports.getByIcao(departure);
  const to = reference.airports.getByIcao(proposal.arr_icao);
  if (!from || !to || !missionTypes.includes(mission_type)) return null;
  const distance_nm = journeyNm(from, to);
  if (Math.abs(distance_nm - proposal.route.distance_nm) > DISTANCE_TOLERANCE_NM) return null;

  const best = pickBestDispatcherClient(staffOf(game, reference));
  const hub = game.company.hub && reference.airports.getByIcao(game.company.hub.icao);
  const isServed = isDispatcherWithinRadius(best, hub && distanceNm(from, hub));
  const dispatcher = best && isServed ? getDispatcherNameAndSkills(best) : null;
  const cash_policy_version = cashRewardPolicyAt(now);
  const signed = issueSignedOffer(context, {
    scope: 'general',
    dep_icao: from.icao,
    arr_icao: to.icao,
    distance_nm,
    mission_type,
    load_factor: between(0, load_factor, 1),
    // The client multiplies the pay by a random factor within these limits.
    variation: between(0.875, variation, 1.125),
    cash_policy_version,
    dispatcher,
    event: findRewardFactors(world.rewardEvents, 'ordinary', mission_type, now),
  });
  return {
    ...signed,
    expires_at: new Date(now + proposal.duration_sec * 1000).toISOString(),
    cash_policy_version,
    dispatcher_snapshot: dispatcher,
  };
};
