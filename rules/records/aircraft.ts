/** The company's aircraft and the catalogue of types. */
import type { SqliteBoolean } from './columnTypes.ts';

export type AircraftCategory = 'Single Piston' | 'Multi Piston' | 'Turboprop' | 'Jet' | 'Airliner';
export type AircraftSize = 'small' | 'medium' | 'large' | 'heavy';
/** The grades of aircraft that the company has built from blueprints, lowest first. */
export const gradesOfAircraftFromBlueprints = ['R', 'SR', 'SSR'] as const;
export type CraftedAircraftGrade = (typeof gradesOfAircraftFromBlueprints)[number];

/** The Korean words mean "on standby", "in maintenance" and "on a mission". They can't change, because old saves hold them. */
export type AircraftStatus = '대기중' | '정비중' | '미션중' | 'FERRY' | 'DELIVERY';

export type AircraftAiStatus =
  'IDLE' | 'AWAITING_APPROVAL' | 'DISPATCH_COUNTDOWN' | 'ON_MISSION_AI' | 'TRANSIT' | 'MAINTENANCE' | 'GROUNDED';

/** Table `owned_aircraft`: the company's bought and leased aircraft. Times are ISO strings. */
export type OwnedAircraftRow = {
  readonly id: number;
  /** The id of the aircraft type in the catalogue, such as "SP002". */
  readonly aircraft_id: string;
  readonly name: string;
  /** An earlier column for the registration. Read it only if `registration` is null, as in old saves. */
  readonly reg: string;
  /** An earlier column for the category. Read `category` instead. */
  readonly type: string;
  readonly category: AircraftCategory;
  readonly range_nm: number;
  readonly image_key: string;
  readonly status: AircraftStatus;
  /** The airport where the aircraft is, or was before it left. */
  readonly parked_icao: string | null;
  readonly hobbs_hours: number;
  /** Not a time: `hobbs_hours` at the last maintenance, as a string with two decimals. */
  readonly last_maintenance_at: string | null;
  readonly size: AircraftSize;
  readonly short_name: string;
  readonly cargo_capacity_kg: number;
  readonly max_pax: number;
  readonly base_life_weeks: number | null;
  readonly maintenance_cost: number | null;
  readonly assigned_mechanic_id: number | null;
  readonly hub_visited: SqliteBoolean;
  readonly registration: string | null;
  readonly reg_country: string | null;
  readonly reg_date: string | null;
  readonly prev_owner: string | null;
  /** An earlier column for the remaining life, in weeks. Read `remaining_life_hours` instead. */
  readonly remaining_life_base: number | null;
  readonly remaining_life_bonus: number;
  readonly remaining_life_hours: number | null;
  readonly max_life_hours: number | null;
  readonly crew_required: number;
  readonly dealer_icao: string | null;
  readonly ferry_eta: string | null;
  readonly is_mission_possible: SqliteBoolean;
  readonly craft_grade: string | null;
  readonly hub_move_eta: string | null;
  readonly ai_status: AircraftAiStatus;
  readonly hub_move_reserved: SqliteBoolean;
  readonly wait_after_mission: SqliteBoolean;
  /** 0 while `ai_status` still has to be computed from the other columns, as in old saves. */
  readonly ai_status_backfilled: SqliteBoolean;
  readonly dispatch_countdown_until: string | null;
  readonly life_hours_rebalanced_2026: SqliteBoolean;
  readonly life_hours_rebalanced_2026_v2: SqliteBoolean;
  readonly transit_from_icao: string | null;
  /** Set while the aircraft is in transit. */
  readonly transit_to_icao: string | null;
  /** The arrival time that the player sees. The server's own arrival time is in `transit_server_arrives_at`. */
  readonly transit_eta: string | null;
  readonly transit_started_at: string | null;
  readonly transit_server_arrives_at: string | null;
  readonly transit_from_lat: number | null;
  readonly transit_from_lon: number | null;
  readonly mission_count: number;
  /** The server's UUID for the aircraft. Null when the aircraft exists only in this save. */
  readonly server_instance_id: string | null;
  /** Set for a leased aircraft only. */
  readonly lease_due_at: string | null;
  readonly lease_renewal_pending: SqliteBoolean;
  readonly lease_weekly_fee: number | null;
  /** An `AiSearchPlan` as JSON. */
  readonly ai_search_json: string | null;
};

/** Table `aircraft` of the catalogue. A column is null when the type has no such value, or when the value isn't known. */
export type CatalogueAircraft = {
  readonly aircraft_id: string;
  readonly display_name: string;
  readonly short_name: string;
  readonly manufacturer: string | null;
  readonly category: AircraftCategory | 'Military' | 'Drone';
  readonly grade: string | null;
  readonly size: AircraftSize;
  readonly image_key: string;
  readonly engine_count: number | null;
  /** "piston", "turboprop", "jet" or "electric". */
  readonly engine_type: string | null;
  readonly price_new: number;
  readonly is_starter: SqliteBoolean;
  readonly is_new: SqliteBoolean;
  readonly is_military: SqliteBoolean;
  /** 1 for types that no company can buy. */
  readonly pilot_only: SqliteBoolean;
  readonly range_nm: number | null;
  readonly cruise_speed_kts: number | null;
  readonly service_ceiling_ft: number | null;
  readonly mtow_lbs: number | null;
  /** Litres per hour. */
  readonly fuel_burn_lph: number | null;
  readonly crew_required: number | null;
  readonly pax_capable: SqliteBoolean;
  readonly max_pax: number | null;
  readonly cargo_capable: SqliteBoolean;
  readonly cargo_capacity_kg: number | null;
  readonly vip_eligible: SqliteBoolean;
  readonly total_life_hours: number | null;
  readonly base_life_weeks: number | null;
  readonly maintenance_cost: number | null;
  readonly mechanic_slot: number | null;
  readonly mechanic_mission_ok: SqliteBoolean | null;
  /** Any of "small", "medium" and "large", separated by commas. */
  readonly allowed_airport_types: string | null;
  readonly mission_dist_min_nm: number | null;
  readonly dist_profile: 'short' | 'medium' | 'long' | null;
  readonly premium_reward_multiplier: number | null;
  /**
   * Where used aircraft of this type are sold: "GLOBAL", or regions and airports separated by commas. Null when they never are.
   */
  readonly market_region: string | null;
  readonly market_airport_type: string | null;
};

/** The aircraft type of the catalogue that was recognised in the simulator. */
export type AircraftMatch = {
  readonly matched: boolean;
  /** This, `category` and `aircraft_id` are empty when nothing matched. */
  readonly display_name: string;
  readonly category: CatalogueAircraft['category'] | '';
  readonly engine_count: number;
  readonly aircraft_id: string;
  readonly score: SqliteBoolean;
  /** Why nothing matched. Absent when a type was recognised. */
  readonly notice?: 'waiting' | 'scanning' | 'unrecognized' | 'conflict';
};

/** Table `used_aircraft_market`. */
export type UsedAircraftRow = {
  readonly id: number;
  readonly region_code: string;
  /** The airport where the aircraft is sold. */
  readonly icao: string;
  readonly aircraft_id: string;
  readonly price: number;
  readonly price_new: number;
  readonly generated_at: string;
  readonly expires_at: string;
  /** The share of its life that the aircraft has left, 0.3 to 0.6. */
  readonly life_ratio: number;
};
