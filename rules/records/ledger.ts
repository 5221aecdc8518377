/** The histories of the career: flights, cash, weekly settlements, net worth. */
import type { Flag } from './columns.ts';
import type { FlightCategory, LandingGrade, MissionType } from './mission.ts';

/**
 * Table `flight_log`: the player's flights and those of hired crews. The latter have no rewards of their
 * own here, and lose their route, aircraft and type after 30 days: the texts are then empty.
 */
export type FlightLogRow = {
  readonly id: number;
  readonly dep: string;
  readonly arr: string;
  readonly aircraft_id: string;
  readonly base_reward: number | null;
  readonly fuel_cost: number | null;
  readonly landing_fee: number;
  readonly weather_mult: number | null;
  readonly region_bonus: number | null;
  readonly net_earned: number | null;
  readonly xp_gained: number | null;
  /** "Normal" before any touchdown was measured. */
  readonly landing_grade: LandingGrade | 'Normal' | null;
  /** ISO, or the database's own form with a blank. */
  readonly created_at: string;
  readonly lighting_fee: number;
  readonly dep_lon: number;
  readonly distance_nm: number;
  readonly flight_time_min: number;
  readonly registration: string | null;
  readonly landed_fpm: number | null;
  readonly weather_cat: FlightCategory | null;
  readonly mission_type: MissionType | '' | null;
  readonly is_check_ride: Flag;
  readonly is_ai_mission: Flag;
  /** Unique. This and the next column are added with the first row that needs them. */
  readonly source_key?: string | null;
  readonly recovery_session_id?: string | null;
};

/** Table `transaction_log`. */
export type TransactionRow = {
  readonly id: number;
  /** Such as "MISSION_REWARD"; each feature brings its own. */
  readonly type: string;
  /** Income positive, expense negative. */
  readonly amount: number;
  /** A main part, and after a "|" a detail. */
  readonly description: string;
  readonly created_at: string;
  readonly balance_after: number;
  /** Names the movement of money itself: a second row under the same key is never added. */
  readonly source_key: string | null;
};

/** Table `settlement_log`. */
export type SettlementRow = {
  readonly interest: number;
  readonly salary: number;
  readonly parking_fee: number;
  readonly rent_fee: number;
  readonly total: number;
  readonly settled_at: string;
  readonly landing_fee: number;
  readonly lighting_fee: number;
};

/** Of table `net_worth_history`: one for each UTC date. */
export type NetWorth = { readonly date: string; readonly net_worth: number };
