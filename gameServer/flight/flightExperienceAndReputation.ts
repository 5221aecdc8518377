/**
 * Computes how much experience player and staff gain from a flight, and how it changes the company's reputation. Stores nothing.
 */
import { calcEarnedMiles } from '../../rules/flight/earnedMiles.ts';
import { calcMissionXp } from '../../rules/flight/missionXp.ts';
import { flightReputationChange } from '../../rules/missions/flightReputation.ts';
import { competitiveMissionXpBase } from '../../rules/missions/missionFromClaimedContract.ts';
import type { PaidSettlement } from '../../rules/records/server/missionCalls.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/assignedHrStaff.ts';
import { addUserXp } from '../../rules/staff/experiencePerLevel.ts';
import { employeeSkillValue } from '../../rules/staff/skillEffectByLevelAndTier.ts';
import { addEmployeeFlightHours, grantStaffXpForPlayerFlight } from '../../rules/staff/staffExperience.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { type StaffMember, staffOf } from '../staff/staffMembers.ts';
import { type FlightPrice, hasArrived } from './flightPrice.ts';
import type { Offer } from './offers.ts';

const DISCOVERY_XP = 50;

interface FlightGrowth {
  readonly settlement: PaidSettlement;
  /** The whole staff as it is after the flight. Empty when the flight never took off. */
  readonly staff: readonly StaffMember[];
  /** Those of `staff` who were on board. */
  readonly crew: readonly StaffMember[];
}

/** Returns the HR employee whose skill has raised the experience, or null. */
const xpSource = (staff: readonly StaffMember[], bonus: number): PaidSettlement['xp_skill_source'] => {
  const hr = staff
    .filter(({ role, status }) => role === 'HR' && status === 'ASSIGNED')
    .sort((a, b) => employeeSkillValue(b, 'H04') - employeeSkillValue(a, 'H04'))[0];
  if (!hr || bonus <= 0) return null;
  const { employee_id, name, name_kr, name_jp } = hr;
  return { employee_type_id: employee_id, bonus_pct: bonus, name, name_kr, name_jp: name_jp ?? null };
};

export const calculateExperienceAndReputation = (
  context: EndpointContext,
  offer: Offer,
  price: FlightPrice,
  seconds: number,
): FlightGrowth => {
  const { game, reference } = context;
  const staff = staffOf(game, reference);
  const hrBonus = getAssignedHrSkillValue(staff, 'H04');
  const { flown = 1 } = price;
  const fullHours = offer.distance_nm / price.cruise_speed_kts;
  const hours = fullHours * flown;
  const weather = { departureWeather: price.dep_weather, arrivalWeather: price.arr_weather };
  // Nobody gains experience if the aircraft never took off.
  const findPilot = (id: string | null) =>
    hours > 0 ? staff.find(({ server_instance_id }) => id !== null && server_instance_id === id) : undefined;
  const [captain, copilot] = [findPilot(price.captain_instance_id), findPilot(price.copilot_instance_id)];

  const flownXp = calcMissionXp({
    ...weather,
    landingGrade: price.landing_grade,
    // If a shutdown of the server has ended the flight early, `calcMissionXp` returns the experience for the whole way. It is
    // then multiplied by `flown`, the share of the way that was flown.
    flownMin: flown < 1 ? fullHours * 60 : seconds / 60,
    expectedMin: fullHours * 60,
    competitive: Boolean(offer.contract),
  });
  const xpBase = competitiveMissionXpBase(
    { isCompetitive: Boolean(offer.contract), competitiveCreatedAt: offer.contract?.created_at },
    Math.round(flownXp * flown),
  );
  const booster = offer.xp_boost * offer.event.xp;
  const boosted = Math.round(xpBase * booster);
  const xpGained = Math.round(xpBase * booster * (1 + hrBonus));
  const isDiscovery = hasArrived(price) && !game.visitedAirports.includes(offer.arr_icao);
  const landing = {
    grade: price.landing_grade,
    isCaught: price.money.smuggling_busted === true,
    copilot,
    defence: price.reputation_defence,
  };

  const company = { playerLevel: addUserXp(game.economy, xpGained).level, hrBonus };
  const flight = { hours, ...weather, missionXp: boosted, playerXp: xpGained };
  const growth = hours > 0 ? grantStaffXpForPlayerFlight(staff, copilot, flight, company) : { staff: [], playerXp: 0 };
  const onBoard = new Set([captain, copilot].flatMap((pilot) => pilot?.server_instance_id ?? []));
  const isOnBoard = ({ server_instance_id }: StaffMember) => onBoard.has(server_instance_id ?? '');
  const grown = growth.staff.map((one) => (isOnBoard(one) ? addEmployeeFlightHours(one, hours) : one));

  return {
    staff: grown,
    crew: grown.filter(isOnBoard),
    settlement: {
      ...price.money,
      flight_time_sec: seconds,
      credited_sec: seconds,
      reputation_delta: hasArrived(price) ? flightReputationChange(game.economy.reputation, landing) : 0,
      xp_gained: xpGained,
      xp_base: xpBase,
      xp_booster_bonus: boosted - xpBase,
      xp_skill_bonus: xpGained - boosted,
      xp_skill_source: xpSource(staff, hrBonus),
      player_xp_bonus: growth.playerXp,
      discovery_xp: isDiscovery ? DISCOVERY_XP : 0,
      discovery_airport_icao: isDiscovery ? offer.arr_icao : null,
      special_granted: offer.contract ? 0 : calcEarnedMiles(game.economy.flight_seconds_acc, seconds).miles,
    },
  };
};
