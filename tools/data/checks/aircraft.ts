/** Checks what the rules of the game take for granted about aircraft. */
import { AIRLINER_CHECKRIDE_SHORT_NAMES, getCheckRideEligibleShortNames } from '../../../rules/fleet/checkRide.ts';
import { HEAVY_IDS } from '../../../rules/flight/landingGradeByAircraft.ts';
import { missionReferenceCandidates } from '../../../rules/missions/aircraftChoiceForOffer.ts';
import {
  CATEGORY_ALLOWED_TYPES,
  CATEGORY_DISTANCE,
  CATEGORY_ORDER,
  canOperateAtAirport,
  getAircraftCategory,
} from '../../../rules/missions/missionAirportsByAircraftClass.ts';
import { missionMaxDistanceNm } from '../../../rules/missions/missionDistanceAndSearchArea.ts';
import { GENERAL_MISSION_AIRCRAFT } from '../../../rules/missions/missionDistanceRulesByAircraft.ts';
import type { AircraftCategory } from '../../../rules/records/aircraft.ts';
import type { MissionAircraftClass } from '../../../rules/records/mission.ts';
import { type PilotLicenceRating, pilotLicenceRatings } from '../../../rules/records/staff.ts';
import type { AircraftRow } from '../aircraft.ts';
import { type Check, checkEveryRow, checkWholeTable, noDuplicates, type Rule } from './rule.ts';

const lifeHours: Readonly<Record<string, number>> = {
  'Single Piston': 250,
  'Multi Piston': 250,
  Turboprop: 500,
  Jet: 1000,
  Airliner: 2500,
};

/** When a save is opened, these aircraft are set to need two pilots. So the catalogue must say the same. */
const hasTwoPilots = ({ aircraft_id }: AircraftRow) => /^(AL00[1-9]|AL01[0-5]|ML00[12]|MP002|TP007)$/.test(aircraft_id);
/** The smallest type of airport that each of these aircraft must be able to use. For all others it is `large_airport`. */
const smallestAirport: Readonly<Record<string, string>> = {
  SP002: 'small_airport',
  JT001: 'small_airport',
  AL002: 'medium_airport',
  AL003: 'medium_airport',
  AL011: 'medium_airport',
};

const isForSale = (row: AircraftRow): row is AircraftRow & { readonly category: AircraftCategory } => row.category in lifeHours;
const classOf = (row: AircraftRow) => getAircraftCategory(row.category, row.engine_count);
const isHeavy = ({ size }: AircraftRow) => size === 'heavy';
const isElectric = ({ engine_type }: AircraftRow) => engine_type === 'electric';
const isCheckRideAirliner = ({ short_name }: AircraftRow) => AIRLINER_CHECKRIDE_SHORT_NAMES.includes(short_name);
const carriesBoth = ({ max_pax, cargo_capacity_kg }: AircraftRow) => Boolean(max_pax && cargo_capacity_kg);
const lands = (row: AircraftRow, airportType: string) => canOperateAtAirport(row.allowed_airport_types, airportType);
const reachNm = (row: AircraftRow) => missionMaxDistanceNm(row.range_nm ?? 0);

const rules: readonly Rule<AircraftRow>[] = [
  ['be known to the mission rules', (row) => GENERAL_MISSION_AIRCRAFT.has(row.aircraft_id)],
  ['have a name, a short name and a maker', (row) => Boolean(row.display_name && row.short_name && row.manufacturer)],
  ['cost 25,000 to 250,000,000 dollars', (row) => row.price_new >= 25_000 && row.price_new <= 250_000_000],
  ['have a speed, a range and a ceiling', (row) => Boolean(row.cruise_speed_kts && row.range_nm && row.service_ceiling_ft)],
  ['burn fuel unless it is electric', (row) => Boolean(row.fuel_burn_lph) !== isElectric(row)],
  // The game derives an aircraft's registration from these values.
  ['have engines, their kind and a weight', (row) => Boolean(row.engine_count && row.engine_type && row.mtow_lbs)],
  ['carry passengers or cargo', (row) => Boolean(row.max_pax || row.cargo_capacity_kg)],
  ['cost something to maintain', (row) => Boolean(row.maintenance_cost)],
  ['have two pilots', (row) => !hasTwoPilots(row) || row.crew_required === 2],
  ['be able to use the airports where it is expected', (row) => lands(row, smallestAirport[row.aircraft_id] ?? 'large_airport')],
  ['be heavy, as its landings are judged', (row) => isHeavy(row) || !HEAVY_IDS.has(row.aircraft_id)],
  ['be an airliner, being heavy', (row) => !isHeavy(row) || row.category === 'Airliner'],
  // A heavy aircraft needs the Heavy rating, which is higher than the rating that pilots earn in this check ride.
  ['not be heavy, as the Airliner check ride is flown with it', (row) => !isHeavy(row) || !isCheckRideAirliner(row)],
  ['live as long as its category', (row) => !isForSale(row) || row.total_life_hours === lifeHours[row.category]],
  ['be able to reach its shortest mission', (row) => !isForSale(row) || reachNm(row) >= (row.mission_dist_min_nm ?? Number.NaN)],
  ['be sold new and used', (row) => !isForSale(row) || Boolean(row.is_new && !row.pilot_only && row.market_region)],
  // The pay of an offer is computed for one aircraft type of the offer's class. Drones and military aircraft count as class
  // `Single`. If they had missions, an offer for a Cessna could be paid like the flight of a drone.
  ['not be sold, and get no missions', (row) => isForSale(row) || Boolean(row.pilot_only && row.mission_dist_min_nm === null)],
];

/** Whether this can be every player's first aircraft, which must be able to fly at once from any small hub. */
const isGoodStarter = (row: AircraftRow) =>
  row.is_starter === 1 &&
  row.size === 'small' &&
  row.crew_required === 1 &&
  row.allowed_airport_types === 'small,medium' &&
  carriesBoth(row) &&
  reachNm(row) >= 600;

const hasAircraftForAll = (rows: readonly AircraftRow[], missionClass: MissionAircraftClass) => {
  const { min, max } = CATEGORY_DISTANCE[missionClass];
  const types = rows.filter(isForSale);
  return (['PAX', 'Cargo'] as const).every((missionType) =>
    CATEGORY_ALLOWED_TYPES[missionClass].every((airportType) =>
      [min, (min + max) / 2, max].every(
        (distance) => missionReferenceCandidates(types, missionClass, missionType, distance, airportType).length > 0,
      ),
    ),
  );
};

/** How many used aircraft of each class a region's market lists. Each is of another type, so the game needs that many types. */
const usedListings: Readonly<Record<MissionAircraftClass, number>> = { Single: 12, Multi: 10, Jet: 5, Airliner: 4 };
const fillsUsedMarket = (rows: readonly AircraftRow[], missionClass: MissionAircraftClass) =>
  rows.filter((row) => row.market_region === 'GLOBAL' && classOf(row) === missionClass).length >= usedListings[missionClass];

const hasVipAircraft = (rows: readonly AircraftRow[], missionClass: MissionAircraftClass) =>
  rows.some((row) => row.vip_eligible && row.max_pax && classOf(row) === missionClass);

const hasCheckRideAircraft = (rows: readonly AircraftRow[], rating: PilotLicenceRating) =>
  getCheckRideEligibleShortNames(rows.filter(isForSale), rating, pilotLicenceRatings.indexOf(rating)).length > 0;

/** A new company has 100,000 dollars, and is soon asked to buy a second aircraft. */
const isAffordable = ({ price_new }: AircraftRow) => price_new < 100_000;

const idOf = (row: AircraftRow) => row.aircraft_id;

export const aircraftChecks: readonly Check<AircraftRow>[] = [
  checkEveryRow(idOf, rules),
  noDuplicates(idOf, 'an id', idOf),
  noDuplicates(idOf, 'a short name', (row) => row.short_name),
  checkWholeTable([...GENERAL_MISSION_AIRCRAFT.keys()], 'be in the catalogue', (rows, id) =>
    rows.some((row) => row.aircraft_id === id),
  ),
  checkWholeTable(['SP002'], 'be fit for the first aircraft', (rows, id) =>
    rows.some((row) => row.aircraft_id === id && isGoodStarter(row)),
  ),
  checkWholeTable(CATEGORY_ORDER, 'have aircraft for all its missions', hasAircraftForAll),
  checkWholeTable(CATEGORY_ORDER, 'fill its part of the used market', fillsUsedMarket),
  checkWholeTable(['Single', 'Multi', 'Jet'], 'have an aircraft for VIPs', hasVipAircraft),
  checkWholeTable(pilotLicenceRatings, 'have an aircraft for its check ride', hasCheckRideAircraft),
  checkWholeTable(['The market'], 'have five aircraft for beginners', (rows) => rows.filter(isAffordable).length >= 5),
];
