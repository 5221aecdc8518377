/** The aircraft that the game knows: one line each, with the figures of the real type. */
import type { AircraftCategory, AircraftSize, CatalogueAircraft } from '../../rules/records/aircraft.ts';

export type AircraftRow = Omit<CatalogueAircraft, 'category'> & { readonly category: AircraftCategory | 'Military' | 'Drone' };

type Profile = NonNullable<CatalogueAircraft['dist_profile']>;

type Line = readonly [
  id: string,
  name: string,
  short: string,
  maker: string,
  engines: number,
  crew: 1 | 2,
  size: AircraftSize,
  seats: number,
  cargoKg: number,
  rangeNm: number,
  cruiseKts: number,
  ceilingFt: number,
  litresPerHour: number,
  takeoffLbs: number,
  price: number,
  maintenance: number,
  shortestNm: number,
  profile: Profile,
  airports: string,
];

// biome-ignore format: a table is read by its columns
const singlePistons: readonly Line[] = [
  // id      name                          short        maker         eng crew size    seats cargo  range cruise ceiling  l/h   lbs     price  maint. from NM
  ['SP002', 'Cessna 172 Skyhawk',         'C172',      'Cessna',      1, 1, 'small',    3,   100,  800,  122, 14_000,   32,  2_550,    78_000,   900,  40,   'short', 'small,medium'],
  ['SP004', 'Mooney M20V Acclaim Ultra',  'M20V',      'Mooney',      1, 1, 'small',    3,   120, 1100,  220, 25_000,   68,  3_368,   110_000, 1_200,  90,   'short', 'small,medium'],
  ['SP006', 'Beechcraft Bonanza G36',     'BE36',      'Beechcraft',  1, 1, 'small',    5,   180,  920,  174, 18_500,   57,  3_650,   125_000, 1_300,  70,   'short', 'small,medium'],
];

// biome-ignore format: a table is read by its columns
const multiPistons: readonly Line[] = [
  ['MP001', 'Diamond DA62',               'DA62',      'Diamond',     2, 1, 'small',    6,   280, 1285,  171, 20_000,   64,  5_071,   240_000, 2_100,  60,   'short', 'small,medium,large'],
];

// biome-ignore format: a table is read by its columns
const turboprops: readonly Line[] = [
  ['TP001', 'Cessna 208 Caravan',         'C208',      'Cessna',      1, 1, 'small',    9, 1_300, 1070,  186, 25_000,  200,  8_000,   250_000, 2_800,  60,   'short', 'small,medium'],
  ['TP010', 'ATR 42-600',                 'ATR42',     'ATR',         2, 2, 'medium',  48, 5_400,  800,  289, 25_000,  760, 41_005, 1_100_000, 9_000, 120,   'short', 'small,medium,large'],
];

// biome-ignore format: a table is read by its columns
const jets: readonly Line[] = [
  ['JT001', 'Cirrus Vision Jet G2',       'SF50',      'Cirrus',      1, 1, 'medium',   6,   300, 1275,  305, 31_000,  250,  6_000,   450_000, 4_500, 100,   'short', 'small,medium,large'],
];

// biome-ignore format: a table is read by its columns
const airliners: readonly Line[] = [
  ['AL002', 'Airbus A320-200',            'A320',      'Airbus',      2, 2, 'large',  180, 16_600, 3300, 450, 39_800, 3_000, 171_961,  52_000_000, 120_000, 200, 'medium', 'medium,large'],
  ['AL021', 'Airbus A380-800',            'A388',      'Airbus',      4, 2, 'heavy',  525, 66_000, 8000, 490, 43_000, 13_800, 1_267_658, 300_000_000, 600_000, 200, 'long', 'large'],
];

// biome-ignore format: a table is read by its columns
const military: readonly Line[] = [
  ['ML002', 'Boeing C-17A Globemaster III', 'C17',     'Boeing',      4, 2, 'large',    0, 77_500, 2400, 450, 45_000, 10_500, 585_000, 218_000_000, 500_000, 520, 'medium', 'medium,large'],
];

/** What all types of a category have in common. */
type Kind = Readonly<{ category: AircraftRow['category']; engine: string; lifeHours: number; vip: 0 | 1; sold: boolean }>;

const kinds: readonly (readonly [Kind, readonly Line[]])[] = [
  [{ category: 'Single Piston', engine: 'piston', lifeHours: 250, vip: 0, sold: true }, singlePistons],
  [{ category: 'Multi Piston', engine: 'piston', lifeHours: 250, vip: 0, sold: true }, multiPistons],
  [{ category: 'Turboprop', engine: 'turboprop', lifeHours: 500, vip: 0, sold: true }, turboprops],
  [{ category: 'Jet', engine: 'jet', lifeHours: 1000, vip: 1, sold: true }, jets],
  [{ category: 'Airliner', engine: 'jet', lifeHours: 2500, vip: 0, sold: true }, airliners],
  [{ category: 'Military', engine: 'jet', lifeHours: 2500, vip: 0, sold: false }, military],
];

const row = (kind: Kind, line: Line): AircraftRow => {
  const [
    id,
    name,
    short,
    maker,
    engines,
    crew,
    size,
    seats,
    cargo,
    range,
    cruise,
    ceiling,
    burn,
    weight,
    price,
    maintenance,
    from,
    profile,
    airports,
  ] = line;
  return {
    aircraft_id: id,
    display_name: name,
    short_name: short,
    manufacturer: maker,
    category: kind.category,
    grade: null,
    size,
    image_key: id,
    engine_count: engines,
    engine_type: kind.engine,
    price_new: price,
    is_starter: id === 'SP002' ? 1 : 0,
    is_new: kind.sold ? 1 : 0,
    is_military: kind.category === 'Military' ? 1 : 0,
    pilot_only: kind.sold ? 0 : 1,
    range_nm: range,
    cruise_speed_kts: cruise,
    service_ceiling_ft: ceiling,
    mtow_lbs: weight,
    fuel_burn_lph: burn,
    crew_required: crew,
    pax_capable: seats > 0 ? 1 : 0,
    max_pax: seats,
    cargo_capable: cargo > 0 ? 1 : 0,
    cargo_capacity_kg: cargo,
    vip_eligible: kind.vip,
    total_life_hours: kind.lifeHours,
    base_life_weeks: 52,
    maintenance_cost: maintenance,
    mechanic_slot: 1,
    mechanic_mission_ok: 0,
    allowed_airport_types: airports,
    // Nobody can crew what isn't sold: without a shortest mission it never becomes the measure of an offer.
    mission_dist_min_nm: kind.sold ? from : null,
    dist_profile: profile,
    premium_reward_multiplier: 1,
    market_region: kind.sold ? 'GLOBAL' : null,
    market_airport_type: kind.sold ? airports : null,
  };
};

export const aircraft: readonly AircraftRow[] = kinds.flatMap(([kind, lines]) => lines.map((line) => row(kind, line)));
