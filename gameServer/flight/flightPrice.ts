/** Computes the pay for a landed flight, by the same rules as the client's preview. The player collects this pay later. */
import { randomUUID } from 'node:crypto';
import { airportFees } from '../../rules/airports/airportFees.ts';
import { ferrySpeedKts, litresPerHour } from '../../rules/fleet/ferry.ts';
import { itemChanceBonus, rollItemDrop } from '../../rules/flight/itemsFoundOnMission.ts';
import { applyCashRewardPolicy } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { resolveMissionDispatcher } from '../../rules/missions/bestDispatcherForMission.ts';
import { sumCrewSkill } from '../../rules/missions/combinedSkillsOfHiredPilots.ts';
import { calcIncomeFromPlayerFlight } from '../../rules/missions/flightPay.ts';
import { areSmugglersCaught } from '../../rules/missions/flightReputation.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { FlightCategory, LandingGrade } from '../../rules/records/mission.ts';
import type { FlightPriceRequest, PaidSettlement } from '../../rules/records/server/missionCalls.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';
import { type StaffMember, toStaffMember } from '../staff/staffMembers.ts';
import { getFlightWeatherCategory } from '../weather/weather.ts';
import type { Offer } from './offers.ts';

type Frozen =
  | 'session_id'
  | 'txn_id'
  | 'time_policy'
  | 'maintenance'
  | 'base_reward'
  | 'region_bonus'
  | 'continent_bonus'
  | 'weather_bonus'
  | 'airport_bonus'
  | 'airport_bonus_after_premium'
  | 'reward_after_premium'
  | 'is_critical'
  | 'fuel_cost'
  | 'landing_fee'
  | 'lighting_fee'
  | 'net_earned'
  | 'smuggling_busted'
  | 'drops'
  | 'landing_grade'
  | 'dep_weather';

export interface FlightPrice {
  readonly money: Pick<PaidSettlement, Frozen>;
  readonly aircraft_instance_id: string;
  readonly captain_instance_id: string | null;
  readonly copilot_instance_id: string | null;
  readonly arr_weather: FlightCategory;
  readonly landing_grade: LandingGrade;
  readonly dep_weather: FlightCategory;
  readonly cruise_speed_kts: number;
  /**
   * The flight time in seconds when the pay was worked out. The client can send a newer flight time when the player collects the
   * pay.
   */
  readonly elapsed_sec: number;
  /** If the company loses reputation because of the flight, the dispatcher's skill prevents this share of the loss. */
  readonly reputation_defence: number;
  /** The share of the way that was flown, if a shutdown of the server has ended the flight. */
  readonly flown?: number;
}

/** Whether the flight counts as arrived. If a shutdown of the server has ended it, half of the way is enough. */
export const hasArrived = ({ flown = 1 }: FlightPrice): boolean => flown >= 0.5;

/** Returns the pilot, or null for an empty seat. */
const seat = ({ game, reference }: EndpointContext, instanceId: string | null): StaffMember | null => {
  if (instanceId === null) return null;
  const employee = game.employees.find(({ instance_id, role }) => instance_id === instanceId && role === 'PILOT');
  return toStaffMember(reference, refuseIfMissing(employee, 'CREW_INVALID'));
};

export const findAirportByCode = ({ reference }: EndpointContext, icao: string): AirportWithRunways =>
  refuseIfMissing(reference.airports.getByIcao(icao), 'AIRPORT_NOT_FOUND');

/** Returns the properties of an aircraft type on which the pay depends. */
export const pickPayProperties = (type: CatalogueAircraft) => ({
  category: type.category,
  maxPax: type.max_pax,
  cargoCapKg: type.cargo_capacity_kg,
  premiumMultiplier: type.premium_reward_multiplier,
  cruiseKts: ferrySpeedKts(type.cruise_speed_kts, type.category),
  litresPerHour: litresPerHour(type.fuel_burn_lph, type.category),
});

export const priceFlight = (context: EndpointContext, offer: Offer, request: FlightPriceRequest): FlightPrice => {
  const { game, reference, now, rng } = context;
  const aircraft = game.aircraft.find(({ instance_id }) => instance_id === request.aircraft_instance_id);
  const type = reference.aircraft.getById(refuseIfMissing(aircraft, 'AIRCRAFT_NOT_AVAILABLE').aircraft_type_id);
  if (!type) throw conflict('UNKNOWN_TYPE');
  const pilots = [seat(context, request.captain_instance_id), seat(context, request.copilot_instance_id)];
  const [departure, arrival] = [findAirportByCode(context, offer.dep_icao), findAirportByCode(context, offer.arr_icao)];
  const [depWeather, arrWeather] = [getFlightWeatherCategory(departure, now), getFlightWeatherCategory(arrival, now)];

  const { category } = type;
  const { distance_nm, mission_type, contract } = offer;
  const { level } = game.economy;
  const payProperties = pickPayProperties(type);
  const settled = calcIncomeFromPlayerFlight(
    {
      missionType: mission_type,
      variation: offer.variation,
      loadFactor: offer.load_factor,
      distanceNm: distance_nm,
      departure,
      arrival,
      weather: { departure: depWeather, arrival: arrWeather },
      aircraft: payProperties,
      crew: { pilots, dispatcher: resolveMissionDispatcher({ dispatcherSnapshot: offer.dispatcher }, []) },
      playerLevel: level,
      // All bonuses are shares of this amount, so a reward event raises them, too.
      priceFare: (fare) => {
        const usual = contract?.base_reward ?? applyCashRewardPolicy(fare, 'ordinary', category, offer.cash_policy_version);
        return Math.round(usual * offer.event.cash);
      },
      isFromHub: game.company.hub?.icao === departure.icao,
      isCompetitive: Boolean(contract),
      fuelCouponDisc: offer.fuel_discount,
    },
    { rng },
  );
  const fees = airportFees(arrival, { category, mtowLbs: type.mtow_lbs });
  return {
    money: {
      session_id: offer.offer_id,
      txn_id: randomUUID(),
      ...(request.time_policy && { time_policy: request.time_policy }),
      base_reward: settled.baseReward,
      region_bonus: settled.regionBonus,
      continent_bonus: settled.continentBonus,
      weather_bonus: settled.weatherBonus,
      airport_bonus: settled.airportBonus,
      airport_bonus_after_premium: settled.airportBonusAfterPremium,
      reward_after_premium: settled.rewardAfterPremium,
      is_critical: settled.isCritical,
      fuel_cost: settled.fuelCost,
      // These two fees aren't deducted from the flight's pay. The company pays them with the weekly settlement.
      landing_fee: fees.landing,
      lighting_fee: fees.lighting,
      net_earned: settled.netEarned,
      smuggling_busted: areSmugglersCaught(mission_type, pilots, rng),
      drops: rollItemDrop(
        { isoCountry: arrival.iso_country, isoRegion: arrival.iso_region },
        { p04: sumCrewSkill(pilots, 'P04'), p05: sumCrewSkill(pilots, 'P05'), level: itemChanceBonus(level) },
        reference.items.getAll(),
        rng,
      ),
      landing_grade: request.landing_grade ?? 'Good',
      dep_weather: depWeather,
    },
    aircraft_instance_id: request.aircraft_instance_id,
    captain_instance_id: request.captain_instance_id,
    copilot_instance_id: request.copilot_instance_id,
    landing_grade: request.landing_grade ?? 'Good',
    dep_weather: depWeather,
    arr_weather: arrWeather,
    cruise_speed_kts: payProperties.cruiseKts,
    elapsed_sec: request.xp_elapsed_sec ?? request.airborne_sec ?? request.block_sec ?? 0,
    reputation_defence: settled.d12RepDefense,
  };
};
