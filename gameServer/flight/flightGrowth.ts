/** What player and crew learn from a flight, and what it does to their name. Nothing is changed here. */
import { LANDING_REP } from '../../rules/flight/landingGrade.ts';
import { calcMissionXp } from '../../rules/flight/missionXp.ts';
import { competitiveMissionXpBase } from '../../rules/missions/competitiveMission.ts';
import { userCopilotReputationBonus } from '../../rules/missions/crewSkills.ts';
import type { PaidSettlement } from '../../rules/records/server/missionCalls.ts';
import { grantPilotFlightXp } from '../../rules/staff/growth.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/hrSkills.ts';
import { employeeSkillValue } from '../../rules/staff/skillValue.ts';
import type { Turn } from '../endpoint.ts';
import { reputationAfter } from '../progress.ts';
import { type StaffMember, staffOf } from '../staff/staffMembers.ts';
import { type FlightPrice, hasArrived } from './flightPrice.ts';
import type { Offer } from './offers.ts';

const DISCOVERY_XP = 50;
const BUSTED_REPUTATION = -10;
const SECONDS_PER_MILE = 3600;

interface FlightGrowth {
  readonly settlement: PaidSettlement;
  /** The pilots as they are afterwards. */
  readonly crew: readonly StaffMember[];
}

/** Whose skill raised the experience. */
const xpSource = (staff: readonly StaffMember[], bonus: number): PaidSettlement['xp_skill_source'] => {
  const hr = staff
    .filter(({ role, status }) => role === 'HR' && status === 'ASSIGNED')
    .sort((a, b) => employeeSkillValue(b, 'H04') - employeeSkillValue(a, 'H04'))[0];
  if (!hr || bonus <= 0) return null;
  const { employee_id, name, name_kr, name_jp } = hr;
  return { employee_type_id: employee_id, bonus_pct: bonus, name, name_kr, name_jp: name_jp ?? null };
};

const changeOfReputation = ({ game }: Turn, price: FlightPrice, copilot: StaffMember | undefined): number => {
  if (!hasArrived(price)) return 0;
  const { reputation_defence: defence } = price;
  const soften = (change: number): number => (change < 0 && defence > 0 ? Math.ceil(change * (1 - defence)) : change);
  const before = game.economy.reputation;
  const landed = reputationAfter(before, soften(LANDING_REP[price.landing_grade]));
  const searched = price.money.smuggling_busted ? reputationAfter(landed, soften(BUSTED_REPUTATION)) : landed;
  const after = reputationAfter(searched, userCopilotReputationBonus(copilot), { flat: true });
  return Number((after - before).toFixed(10));
};

export const growByFlight = (turn: Turn, offer: Offer, price: FlightPrice, seconds: number): FlightGrowth => {
  const { game, reference } = turn;
  const staff = staffOf(game, reference);
  const hrBonus = getAssignedHrSkillValue(staff, 'H04');
  const { flown = 1 } = price;
  const fullHours = offer.distance_nm / price.cruise_speed_kts;
  const company = { playerLevel: game.economy.level, hrBonus };
  const weather = { departureWeather: price.dep_weather, arrivalWeather: price.arr_weather };

  const seats = [
    { id: price.captain_instance_id, ratio: 1 },
    { id: price.copilot_instance_id, ratio: 0.7 },
  ];
  const crew = seats.flatMap(({ id, ratio }) => {
    const pilot = staff.find(({ server_instance_id }) => id !== null && server_instance_id === id);
    const hours = fullHours * flown;
    return pilot && hours > 0 ? [{ pilot, ...grantPilotFlightXp(pilot, { hours, ...weather, ratio }, company) }] : [];
  });
  const copilot = crew.find(({ pilot }) => pilot.server_instance_id === price.copilot_instance_id)?.pilot;

  const flownXp = calcMissionXp({
    ...weather,
    landingGrade: price.landing_grade,
    // A part of the way earns that part of the whole.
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
  const miles = Math.floor((game.economy.flight_seconds_acc + seconds) / SECONDS_PER_MILE);

  return {
    crew: crew.map(({ employee }) => employee),
    settlement: {
      ...price.money,
      flight_time_sec: seconds,
      credited_sec: seconds,
      reputation_delta: changeOfReputation(turn, price, copilot),
      xp_gained: xpGained,
      xp_base: xpBase,
      xp_booster_bonus: boosted - xpBase,
      xp_skill_bonus: xpGained - boosted,
      xp_skill_source: xpSource(staff, hrBonus),
      player_xp_bonus: crew.reduce((sum, { playerXp }) => sum + playerXp, 0),
      discovery_xp: isDiscovery ? DISCOVERY_XP : 0,
      discovery_airport_icao: isDiscovery ? offer.arr_icao : null,
      special_granted: offer.contract ? 0 : miles,
    },
  };
};
