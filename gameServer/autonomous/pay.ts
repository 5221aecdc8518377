/** What a hired crew's flight earns, by the same rules as the client's preview, and what the crew learns. */
import { calcLandingFee, calcLightingFee } from '../../rules/airports/airportFees.ts';
import { litresPerHour } from '../../rules/fleet/ferry.ts';
import { sumCrewSkill } from '../../rules/missions/crewSkills.ts';
import { pickBestDispatcherClient } from '../../rules/missions/dispatcher.ts';
import { applyCashRewardPolicy, calcReward, cashRewardPolicyAt } from '../../rules/missions/reward.ts';
import { calcMissionSettlement } from '../../rules/missions/settlement.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { grantPilotFlightXp, pilotFlightXp } from '../../rules/staff/growth.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/hrSkills.ts';
import { staffIncomeBonus } from '../../rules/staff/playerPerks.ts';
import type { Turn } from '../endpoint.ts';
import { airportOf } from '../flight/flightPrice.ts';
import { staffOf } from '../staff/staffMembers.ts';
import { flightCategoryAt } from '../weather/weather.ts';
import type { Session } from './sessions.ts';

/** Chance that brings no luck. */
const never = (): number => 1;

type Leg = Pick<
  Session,
  'dep_icao' | 'arr_icao' | 'mission_type' | 'distance_nm' | 'started_at' | 'pilot_instance_id' | 'copilot_instance_id'
> & { readonly reward_snapshot: Omit<Session['reward_snapshot'], 'estimated_reward'> };

/** Without `rng` nothing extraordinary happens. `cash` is the factor of a reward event. */
export const priceLeg = (
  turn: Turn,
  leg: Leg,
  type: CatalogueAircraft,
  { cash = 1, rng = never }: { cash?: number; rng?: () => number } = {},
) => {
  const { game, reference, now } = turn;
  const { category, max_pax, cargo_capacity_kg } = type;
  const { distance_nm } = leg;
  const { cruise_speed_kts, load_factor } = leg.reward_snapshot;
  const staff = staffOf(game, reference);
  const pilots = [leg.pilot_instance_id, leg.copilot_instance_id].map(
    (id) => staff.find(({ server_instance_id }) => id !== null && server_instance_id === id) ?? null,
  );
  const [departure, arrival] = [airportOf(turn, leg.dep_icao), airportOf(turn, leg.arr_icao)];
  // Whatever else hired crews carry is paid like cargo.
  const missionType = leg.mission_type === 'PAX' ? 'PAX' : 'Cargo';
  const fare = calcReward(distance_nm, missionType, 1, load_factor, category, max_pax, cargo_capacity_kg);
  const settled = calcMissionSettlement(
    {
      distNm: distance_nm,
      missionType,
      variation: 1,
      loadFactor: load_factor,
      category,
      maxPax: max_pax,
      cargoCapKg: cargo_capacity_kg,
      baseRewardOverride: applyCashRewardPolicy(fare, 'ai', category, cashRewardPolicyAt(leg.started_at)),
      extraBaseBonusPct: staffIncomeBonus(game.economy.level),
      crew: { pilots, dispatcher: pickBestDispatcherClient(staff) },
      env: {
        arrIsoCountry: arrival.iso_country,
        arrLon: arrival.lon,
        depIsoCountry: departure.iso_country,
        depContinent: departure.continent,
        depWeatherCat: flightCategoryAt(departure, now),
        arrWeatherCat: flightCategoryAt(arrival, now),
      },
      premiumRewardMultiplier: type.premium_reward_multiplier ?? 1,
      actualFlightHours: distance_nm / cruise_speed_kts,
      fuelBurnLph: litresPerHour(type.fuel_burn_lph, category),
      rewardBonusMode: 'additive',
    },
    { rng },
  );
  const lit = arrival.runways.some(({ lighted }) => lighted === 1);
  return {
    arrival,
    /** Items that the crew finds. */
    finds: { p04: sumCrewSkill(pilots, 'P04'), p05: sumCrewSkill(pilots, 'P05') },
    landingFee: calcLandingFee(arrival.type, type.mtow_lbs),
    settlement: {
      base_reward: settled.baseReward,
      level_bonus: settled.levelBonus,
      region_bonus: settled.regionBonus,
      continent_bonus: settled.continentBonus,
      weather_bonus: settled.weatherBonus,
      pilot_skill_bonus: settled.pilotSkillBonus,
      dispatcher_skill_bonus: settled.dispatcherSkillBonus,
      fuel_cost: settled.fuelCost,
      net_earned: settled.netEarned + Math.round((settled.rewardAfterPremium + settled.criticalBonus) * (cash - 1)),
      lighting_fee: calcLightingFee(arrival.type, category, lit),
    },
  };
};

/** The pilots as they are afterwards, with what each has learnt. `xp` is the factor of a reward event. */
export const trainCrew = (turn: Turn, leg: Leg, xp: number) => {
  const { game, reference, now } = turn;
  const staff = staffOf(game, reference);
  const company = { playerLevel: game.economy.level, hrBonus: getAssignedHrSkillValue(staff, 'H04') };
  const flight = {
    hours: leg.distance_nm / leg.reward_snapshot.cruise_speed_kts,
    departureWeather: flightCategoryAt(airportOf(turn, leg.dep_icao), now),
    arrivalWeather: flightCategoryAt(airportOf(turn, leg.arr_icao), now),
  };
  const seats = [
    { id: leg.pilot_instance_id, ratio: xp },
    { id: leg.copilot_instance_id, ratio: 0.7 * xp },
  ];
  return seats.map(({ id, ratio }) => {
    const pilot = staff.find(({ server_instance_id }) => id !== null && server_instance_id === id);
    if (!pilot) return { pilot: null, learnt: 0, playerXp: 0 };
    const { employee, playerXp } = grantPilotFlightXp(pilot, { ...flight, ratio }, company);
    return { pilot: employee, learnt: Math.round(pilotFlightXp({ ...flight, ratio }) * (1 + company.hrBonus)), playerXp };
  });
};
