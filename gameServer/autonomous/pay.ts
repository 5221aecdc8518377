/**
 * Computes what a hired crew's flight earns, by the same rules as the client's preview, and how much experience the crew gains.
 */
import { airportFees } from '../../rules/airports/airportFees.ts';
import { pickBestDispatcherClient } from '../../rules/missions/bestDispatcherForMission.ts';
import { sumCrewSkill } from '../../rules/missions/combinedSkillsOfHiredPilots.ts';
import { calcIncomeFromCrewFlight } from '../../rules/missions/flightPay.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/assignedHrStaff.ts';
import { COPILOT_XP_SHARE, grantPilotFlightXp, pilotFlightXp } from '../../rules/staff/staffExperience.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { findAirportByCode, pickPayProperties } from '../flight/flightPrice.ts';
import { staffOf } from '../staff/staffMembers.ts';
import { getFlightWeatherCategory } from '../weather/weather.ts';
import type { CrewFlight } from './hiredCrewFlights.ts';

/** Takes the place of the random number generator: it always returns 1, so that nothing happens that depends on luck. */
const never = (): number => 1;

type Leg = Pick<
  CrewFlight,
  'dep_icao' | 'arr_icao' | 'mission_type' | 'distance_nm' | 'started_at' | 'pilot_instance_id' | 'copilot_instance_id'
> & { readonly reward_snapshot: Omit<CrewFlight['reward_snapshot'], 'estimated_reward'> };

/**
 * Computes the pay for a hired crew's flight. `cash` is the factor by which a reward event raises the pay. Without `rng`, the
 * bonuses that depend on luck are left out.
 */
export const priceCrewFlight = (
  context: EndpointContext,
  leg: Leg,
  type: CatalogueAircraft,
  { cash = 1, rng = never }: { cash?: number; rng?: () => number } = {},
) => {
  const { game, reference, now } = context;
  const staff = staffOf(game, reference);
  const pilots = [leg.pilot_instance_id, leg.copilot_instance_id].map(
    (id) => staff.find(({ server_instance_id }) => id !== null && server_instance_id === id) ?? null,
  );
  const [departure, arrival] = [findAirportByCode(context, leg.dep_icao), findAirportByCode(context, leg.arr_icao)];
  const settled = calcIncomeFromCrewFlight(
    {
      missionType: leg.mission_type,
      loadFactor: leg.reward_snapshot.load_factor,
      distanceNm: leg.distance_nm,
      departure,
      arrival,
      weather: { departure: getFlightWeatherCategory(departure, now), arrival: getFlightWeatherCategory(arrival, now) },
      aircraft: { ...pickPayProperties(type), cruiseKts: leg.reward_snapshot.cruise_speed_kts },
      crew: { pilots, dispatcher: pickBestDispatcherClient(staff) },
      playerLevel: game.economy.level,
      startedAt: leg.started_at,
    },
    { rng },
  );
  const fees = airportFees(arrival, { category: type.category, mtowLbs: type.mtow_lbs });
  return {
    arrival,
    /** How much the crew's skills raise the chances of finding items. */
    finds: { p04: sumCrewSkill(pilots, 'P04'), p05: sumCrewSkill(pilots, 'P05') },
    /** The fraction of the aircraft's wear that the crew's skills prevent. */
    wearPrevented: sumCrewSkill(pilots, 'P08'),
    landingFee: fees.landing,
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
      lighting_fee: fees.lighting,
    },
  };
};

/**
 * Returns the pilots as they are after the flight, and the experience that each has gained. `xp` is the factor by which a reward
 * event raises the experience.
 */
export const calculateCrewExperienceGain = (context: EndpointContext, leg: Leg, xp: number) => {
  const { game, reference, now } = context;
  const staff = staffOf(game, reference);
  const company = { playerLevel: game.economy.level, hrBonus: getAssignedHrSkillValue(staff, 'H04') };
  const flight = {
    hours: leg.distance_nm / leg.reward_snapshot.cruise_speed_kts,
    departureWeather: getFlightWeatherCategory(findAirportByCode(context, leg.dep_icao), now),
    arrivalWeather: getFlightWeatherCategory(findAirportByCode(context, leg.arr_icao), now),
  };
  const seats = [
    { id: leg.pilot_instance_id, ratio: xp },
    { id: leg.copilot_instance_id, ratio: COPILOT_XP_SHARE * xp },
  ];
  return seats.map(({ id, ratio }) => {
    const pilot = staff.find(({ server_instance_id }) => id !== null && server_instance_id === id);
    if (!pilot) return { pilot: null, learnt: 0 };
    const { employee } = grantPilotFlightXp(pilot, { ...flight, ratio }, company);
    return { pilot: employee, learnt: Math.round(pilotFlightXp({ ...flight, ratio }) * (1 + company.hrBonus)) };
  });
};
