/** Adds the columns that `hired_employees` has gained since the first saves. */
import type { Database } from 'better-sqlite3';
import { addMissingColumns, type ColumnDefinitions } from './columns.ts';

/**
 * A NOT NULL entry needs a non-null default, because SQLite otherwise refuses to add the column.
 * Employees already hired take the default: `mission_count` reads 0, `init_rating` null.
 */
const HIRED_EMPLOYEES_MIGRATIONS: ColumnDefinitions = {
  assigned_icao: 'TEXT DEFAULT NULL',
  assigned_aircraft_id: 'INTEGER DEFAULT NULL',
  pilot_slot: 'TEXT DEFAULT NULL',
  image_file: 'TEXT DEFAULT NULL',
  init_rating: 'TEXT DEFAULT NULL',
  total_flight_hours: 'REAL DEFAULT 0',
  dup_cards: 'INTEGER DEFAULT 0',
  enhancement_tier: 'INTEGER DEFAULT 0',
  bonus_skill_id: 'TEXT DEFAULT NULL',
  skill_reroll_count: 'INTEGER NOT NULL DEFAULT 0',
  swap_slot_skill_id: 'TEXT DEFAULT NULL',
  swap_slot_original_skill_id: 'TEXT DEFAULT NULL',
  mission_count: 'INTEGER NOT NULL DEFAULT 0',
  server_instance_id: 'TEXT DEFAULT NULL',
  location_icao: 'TEXT DEFAULT NULL',
};

/**
 * Does nothing when `hired_employees` is missing, so the table has to be created first. Names are
 * compared without regard to case.
 */
export const ensureHiredEmployeesSchema = (db: Database): void =>
  addMissingColumns(db, 'hired_employees', HIRED_EMPLOYEES_MIGRATIONS);
