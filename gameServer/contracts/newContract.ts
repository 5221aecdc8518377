/** Invents a contract that at least one aircraft of the catalogue can fly. */
import { randomUUID } from 'node:crypto';
import type { AirportQueries } from '../../reference/airports.ts';
import { journeyNm } from '../../rules/airports/travel.ts';
import { competitiveEligibilityReason } from '../../rules/missions/aircraftUnsuitableForContract.ts';
import {
  applyCashRewardPolicy,
  COMPETITIVE_CATEGORY,
  calcReward,
  cashRewardPolicyAt,
} from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { getMissionCandidateBounds, missionMaxDistanceNm } from '../../rules/missions/missionDistanceAndSearchArea.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { CompetitiveContract, ContractAirport } from '../../rules/records/competitiveContracts.ts';
import type { ContractAircraftClass } from '../../rules/records/mission.ts';
import type { ServerStateAndServices } from '../endpointDefinition.ts';
import { inventContractStory } from './contractCustomersAndLoads.ts';

/** The shortest runway that both airports of a contract must have, in feet, by the class of the contract. */
const shortestRunway: Readonly<Record<ContractAircraftClass, number>> = {
  MULTI_PISTON: 2500,
  TURBOPROP: 3500,
  JET: 5000,
  AIRLINER: 7000,
};
/** The mission types for each class of aircraft. A type that is listed twice is chosen twice as often. */
const missionTypes: Readonly<Record<ContractAircraftClass, readonly CompetitiveContract['mission_type'][]>> = {
  MULTI_PISTON: ['PAX', 'Cargo', 'Charter'],
  TURBOPROP: ['PAX', 'Cargo', 'Cargo', 'Charter', 'VIP'],
  JET: ['PAX', 'Charter', 'VIP', 'VIP'],
  AIRLINER: ['Charter', 'Charter', 'Cargo'],
};
const LONGEST_HOURS = 5;
/** A contract pays this many times as much as an ordinary mission. */
const CONTRACT_RATE = 1.5;
const OPEN_MS = 2 * 3_600_000;
const noContracts = ['AQ', 'EH'];

const longestRunway = ({ runways }: AirportWithRunways): number => Math.max(0, ...runways.map(({ length_ft }) => length_ft ?? 0));

const toDisplay = (airport: AirportWithRunways): ContractAirport => ({
  icao: airport.icao,
  name: airport.name,
  city: airport.municipality || airport.name,
  country: airport.iso_country,
  type: airport.type,
  longest_open_runway_ft: longestRunway(airport),
});

type Pick = <Value>(values: readonly Value[]) => Value;

type Places = ReturnType<AirportQueries['queryBounds']>;

const wholeWorld = { minLat: -90, maxLat: 90, minLon: -180, maxLon: 180 };
const larger = new WeakMap<AirportQueries, Places>();

/** Returns the larger airports of the whole world. They are read only once, since there are thousands. */
export const mediumAndLargeAirports = (airports: AirportQueries): Places => {
  const known = larger.get(airports) ?? airports.queryBounds({ ...wholeWorld, zoom: 7 });
  larger.set(airports, known);
  return known;
};

/** A small airport can be the destination only if it is at most this far from the departure airport. */
const SMALL_AIRPORT_NM = 250;

const findRoute = (
  { reference, rng }: ServerStateAndServices,
  pick: Pick,
  type: CatalogueAircraft,
  requiredClass: ContractAircraftClass,
) => {
  const { airports } = reference;
  const isFitting = (airport: AirportWithRunways): boolean =>
    longestRunway(airport) >= shortestRunway[requiredClass] && !noContracts.includes(airport.iso_country);
  const departure = airports.getByIcao(pick(mediumAndLargeAirports(airports)).icao);
  if (!departure || !isFitting(departure)) return null;

  const goesAnywhere = (requiredClass === 'MULTI_PISTON' || requiredClass === 'TURBOPROP') && rng() < 0.4;
  const around = getMissionCandidateBounds(departure.lat, departure.lon, SMALL_AIRPORT_NM);
  const places = goesAnywhere ? airports.queryBounds({ ...around, zoom: 8 }) : mediumAndLargeAirports(airports);
  const farthest = Math.min(missionMaxDistanceNm(type.range_nm ?? 0), LONGEST_HOURS * (type.cruise_speed_kts ?? 0));
  const within = places.filter((place) => {
    const distance = journeyNm(departure, place);
    return distance >= (type.mission_dist_min_nm ?? 0) && distance <= farthest;
  });
  const arrival = within.length > 0 ? airports.getByIcao(pick(within).icao) : null;
  return arrival && isFitting(arrival) ? { departure, arrival, distance_nm: journeyNm(departure, arrival) } : null;
};

const pickLoad = (type: CatalogueAircraft, mission_type: CompetitiveContract['mission_type'], share: number) => {
  const isCargo = mission_type === 'Cargo';
  const seats = Math.min(type.max_pax ?? 0, mission_type === 'VIP' ? 8 : 400);
  return {
    mission_type,
    required_pax: isCargo ? null : Math.max(1, Math.round(seats * share)),
    required_cargo_kg: isCargo ? Math.max(10, Math.round(((type.cargo_capacity_kg ?? 0) * share) / 10) * 10) : null,
  };
};

/** Picks an aircraft, two airports and a load at random. Returns null when they don't fit together. */
const attempt = (
  context: ServerStateAndServices,
  requiredClass: ContractAircraftClass,
  visibleFrom: number,
): CompetitiveContract | null => {
  const { reference, rng } = context;
  const pick: Pick = (values) => values[Math.floor(rng() * values.length)] as (typeof values)[number];
  const category = COMPETITIVE_CATEGORY[requiredClass];
  const type = pick(reference.aircraft.getAll().filter((one) => one.category === category));
  const route = findRoute(context, pick, type, requiredClass);
  if (!route) return null;
  const { departure, arrival, distance_nm } = route;

  const load = pickLoad(type, pick(missionTypes[requiredClass]), 0.5 + 0.45 * rng());
  const reason = competitiveEligibilityReason({
    aircraft: type,
    requiredClass,
    missionType: load.mission_type,
    requiredPax: load.required_pax,
    requiredCargoKg: load.required_cargo_kg,
    distanceNm: distance_nm,
    depAirportType: departure.type,
    arrAirportType: arrival.type,
  });
  if (reason) return null;

  const { max_pax, cargo_capacity_kg } = type;
  const carried = load.required_pax
    ? load.required_pax / (max_pax || 1)
    : (load.required_cargo_kg ?? 0) / (cargo_capacity_kg || 1);
  const fare = calcReward(distance_nm, load.mission_type, 1, carried, category, max_pax, cargo_capacity_kg);
  const base_reward = applyCashRewardPolicy(fare * CONTRACT_RATE, 'global', category, cashRewardPolicyAt(visibleFrom));
  return {
    contract_id: randomUUID(),
    status: 'AVAILABLE',
    created_at: new Date(visibleFrom).toISOString(),
    dep_icao: departure.icao,
    arr_icao: arrival.icao,
    dep_airport: toDisplay(departure),
    arr_airport: toDisplay(arrival),
    required_class: requiredClass,
    ...load,
    reference_aircraft_id: type.aircraft_id,
    distance_nm,
    expected_duration_sec: Math.round((distance_nm / (type.cruise_speed_kts || 200)) * 3600),
    base_reward,
    current_base_reward: base_reward,
    competition_multiplier: 1,
    expires_at: new Date(visibleFrom + OPEN_MS).toISOString(),
    claim_visible_until: null,
    claimant_company_name: null,
    claimant_nickname: null,
    remaining_sec: null,
    ...inventContractStory(load, pick),
  };
};

// The highest number of attempts for each contract. Only about one in ten succeeds. In a trial with this limit, each of a
// thousand boards got all its contracts.
const ATTEMPTS = 600;

export const inventContract = (
  context: ServerStateAndServices,
  requiredClass: ContractAircraftClass,
  visibleFrom: number,
): CompetitiveContract[] => {
  for (let left = ATTEMPTS; left > 0; left -= 1) {
    const contract = attempt(context, requiredClass, visibleFrom);
    if (contract) return [contract];
  }
  return [];
};
