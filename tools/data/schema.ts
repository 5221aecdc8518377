/** The tables of the shipped databases. */
import { skillTableNames } from '../../reference/skills.ts';

export const airportsSchema = `
  CREATE TABLE airports (
    icao TEXT NOT NULL, name TEXT NOT NULL, type TEXT NOT NULL, lat REAL NOT NULL, lon REAL NOT NULL, elevation_ft REAL,
    municipality TEXT, iso_country TEXT NOT NULL, iso_region TEXT NOT NULL, continent TEXT NOT NULL,
    closed INTEGER NOT NULL, -- 0 for those in use
    runway_rank INTEGER NOT NULL, -- one row for each runway, the longest is 1: whoever lists airports takes only that row
    le_ident TEXT, he_ident TEXT, length_ft REAL, width_ft REAL, surface TEXT, lighted INTEGER,
    msfs_runway_status TEXT -- null unless the simulator lets nobody land
  );`;

/** To be created after the rows are inserted, which is faster. */
export const airportsIndexes = `
  CREATE INDEX airports_by_code ON airports (icao);
  -- All that a map shows of an airport, so that a move of the map reads nothing else.
  CREATE INDEX airports_on_map ON airports (type, lat, lon, icao, name, municipality, iso_country, continent)
    WHERE closed = 0 AND runway_rank = 1;
  ANALYZE;`;

export const aircraftSchema = `
  CREATE TABLE aircraft (
    aircraft_id TEXT PRIMARY KEY, display_name TEXT NOT NULL, short_name TEXT NOT NULL, manufacturer TEXT,
    category TEXT NOT NULL, grade TEXT, size TEXT NOT NULL, image_key TEXT NOT NULL, engine_count INTEGER, engine_type TEXT,
    price_new INTEGER NOT NULL, is_starter INTEGER NOT NULL, is_new INTEGER NOT NULL, is_military INTEGER NOT NULL,
    pilot_only INTEGER NOT NULL, range_nm REAL, cruise_speed_kts REAL, service_ceiling_ft REAL, mtow_lbs REAL,
    fuel_burn_lph REAL, crew_required INTEGER, pax_capable INTEGER NOT NULL, max_pax INTEGER, cargo_capable INTEGER NOT NULL,
    cargo_capacity_kg INTEGER, vip_eligible INTEGER NOT NULL, total_life_hours REAL, base_life_weeks INTEGER,
    maintenance_cost INTEGER, mechanic_slot INTEGER, mechanic_mission_ok INTEGER, allowed_airport_types TEXT,
    mission_dist_min_nm REAL, dist_profile TEXT, premium_reward_multiplier REAL, market_region TEXT, market_airport_type TEXT
  );`;

const skillTable = (name: string) => `
  CREATE TABLE ${name} (
    id TEXT PRIMARY KEY, name_kr TEXT NOT NULL, name_ingame TEXT NOT NULL, name_jp TEXT NOT NULL,
    val_c REAL, val_r REAL, val_sr REAL, val_ssr REAL, val_cap REAL NOT NULL
  );`;

export const employeesSchema = `
  CREATE TABLE employees (
    id TEXT PRIMARY KEY, name TEXT NOT NULL, name_kr TEXT NOT NULL, name_jp TEXT NOT NULL, nationality TEXT NOT NULL,
    role TEXT NOT NULL, grade TEXT NOT NULL, gender TEXT, rating TEXT, init_rating TEXT, intro TEXT NOT NULL, image_file TEXT,
    skill_1 TEXT, skill_2 TEXT, skill_3 TEXT, skill_4 TEXT
  );
  ${Object.values(skillTableNames).map(skillTable).join('')}
  -- For roles that have no table of skills. There are none.
  CREATE TABLE employee_skills (employee_id TEXT, slot INTEGER, name TEXT, description TEXT, value REAL);`;

export const itemsSchema = `
  CREATE TABLE item_definitions (
    item_id TEXT PRIMARY KEY, item_type TEXT NOT NULL, category TEXT, grade TEXT, region_code TEXT, effect_type TEXT,
    effect_value REAL, buy_price INTEGER, sell_price INTEGER, drop_weight REAL NOT NULL, in_use INTEGER NOT NULL,
    name_kr TEXT NOT NULL, name_en TEXT NOT NULL, name_jp TEXT NOT NULL,
    description TEXT NOT NULL, description_en TEXT NOT NULL, description_jp TEXT NOT NULL
  );`;

/**
 * Lists the names that the simulator uses for aircraft, each with the game's aircraft type. The program adds new names while
 * somebody plays.
 */
export const simulatorAircraftNamesSchema = `
  CREATE TABLE IF NOT EXISTS aircraft_matching (
    title TEXT PRIMARY KEY, atcType TEXT, atcModel TEXT, engineType TEXT, aircraft_id TEXT, snapshot_id TEXT, capturedAt TEXT
  );`;
