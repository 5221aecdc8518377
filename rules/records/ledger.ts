/** The histories of the career: flights, cash, weekly settlements, net worth. */
import type { SqliteBoolean } from './columnTypes.ts';
import type { FlightCategory, LandingGrade, MissionType } from './mission.ts';

/**
 * Table `flight_log`: flights of the player and of hired crews. The flights of hired crews have no rewards in this table. After
 * 30 days, their route, aircraft and mission type are replaced by empty strings.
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
  /** "Normal" when no touchdown was measured. */
  readonly landing_grade: LandingGrade | 'Normal' | null;
  /** ISO time, or SQLite's own form, such as "2026-10-23 13:30:00". */
  readonly created_at: string;
  readonly lighting_fee: number;
  readonly dep_lon: number;
  readonly distance_nm: number;
  readonly flight_time_min: number;
  readonly registration: string | null;
  readonly landed_fpm: number | null;
  readonly weather_cat: FlightCategory | null;
  readonly mission_type: MissionType | '' | null;
  readonly is_check_ride: SqliteBoolean;
  readonly is_ai_mission: SqliteBoolean;
  /**
   * A unique key, so that each flight is stored only once. This column and the next one are only added to the table when a row
   * first needs them.
   */
  readonly source_key?: string | null;
  readonly recovery_session_id?: string | null;
};

/** Table `transaction_log`. */
export type TransactionRow = {
  readonly id: number;
  /** What kind of payment it is, such as "MISSION_REWARD". Each feature has types of its own. */
  readonly type: string;
  /** Income positive, expense negative. */
  readonly amount: number;
  /** What the payment was for. A "|" separates the main part from a detail. */
  readonly description: string;
  readonly created_at: string;
  readonly balance_after: number;
  /** A unique key, so that each payment is stored only once. */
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

/** A row of table `net_worth_history`, which has one for each UTC date. */
export type NetWorth = { readonly date: string; readonly net_worth: number };
