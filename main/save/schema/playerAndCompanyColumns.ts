/** Adds the columns that `user_status` has gained since the first saves. */
import type { Database } from 'better-sqlite3';
import { addMissingColumns, type ColumnDefinitions } from './columns.ts';

/**
 * A new save depends on this list too: `readSaveSummary` selects `player_name`, `company_tag` and
 * `created_at`, which the table of an empty save lacks. Without them its query throws, and the
 * save is reported as unreadable. Changing a default here doesn't reach saves that already have
 * the column: a player row present when `tutorial_step` is added reads 10 from then on.
 */
const USER_STATUS_MIGRATIONS: ColumnDefinitions = {
  active_mission_json: 'TEXT',
  active_mission_phase: "TEXT NOT NULL DEFAULT 'IDLE'",
  active_mission_progress_json: 'TEXT',
  office_level: 'INTEGER DEFAULT 1',
  total_flights: 'INTEGER DEFAULT 0',
  total_flight_time: 'REAL DEFAULT 0',
  total_distance_nm: 'REAL DEFAULT 0',
  total_earnings: 'REAL DEFAULT 0',
  total_landing_fpm: 'INTEGER DEFAULT 0',
  total_landing_count: 'INTEGER DEFAULT 0',
  best_single_earnings: 'REAL DEFAULT 0',
  best_distance_nm: 'REAL DEFAULT 0',
  best_flight_time: 'REAL DEFAULT 0',
  assigned_aircraft_id: 'INTEGER DEFAULT NULL',
  player_name: "TEXT DEFAULT '기장'",
  language: "TEXT DEFAULT 'ko'",
  special_currency: 'INTEGER DEFAULT 0',
  gacha_pity_count: 'INTEGER DEFAULT 0',
  training_manual: 'INTEGER DEFAULT 0',
  hub_transfer_used: 'INTEGER DEFAULT 0',
  pilot_rating_index: 'INTEGER DEFAULT 0',
  pilot_rating_unlock_level: 'INTEGER DEFAULT 1',
  check_ride_status: 'TEXT DEFAULT NULL',
  check_ride_paid_ratings: 'TEXT DEFAULT NULL',
  created_at: 'TEXT DEFAULT NULL',
  company_tag: 'TEXT DEFAULT NULL',
  flight_seconds_accumulator: 'INTEGER DEFAULT 0',
  settlement_cycle_started_at: 'TEXT DEFAULT NULL',
  next_settlement_at: 'TEXT DEFAULT NULL',
  cloud_synced_revision: 'INTEGER DEFAULT 0',
  active_mission_session_id: 'TEXT DEFAULT NULL',
  tutorial_step: 'INTEGER NOT NULL DEFAULT 10',
  level_up_modal_level: 'INTEGER NOT NULL DEFAULT 0',
  check_ride_email_notified_mask: 'INTEGER NOT NULL DEFAULT 0',
  save_schema_version: 'INTEGER NOT NULL DEFAULT 1',
};

/**
 * Can run at each opening, because columns already present are skipped. Each one is added by its
 * own statement, so if a run outside a transaction stops halfway, the next run adds the rest.
 */
export const ensureUserStatusSchema = (db: Database): void => addMissingColumns(db, 'user_status', USER_STATUS_MIGRATIONS);
