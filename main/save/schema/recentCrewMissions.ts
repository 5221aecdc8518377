/** Creates the tables for the missions of hired crews, and deletes their details after 30 days. */
import type { Database } from 'better-sqlite3';
import { addMissingColumns, type ColumnDefinitions } from './columns.ts';

const AI_MISSIONS_TABLE = `CREATE TABLE IF NOT EXISTS ai_missions (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  pilot_hired_id INTEGER NOT NULL,
  aircraft_own_id INTEGER NOT NULL,
  aircraft_id TEXT NOT NULL,
  from_icao TEXT NOT NULL,
  to_icao TEXT NOT NULL,
  mission_type TEXT NOT NULL,
  distance_nm REAL NOT NULL,
  reward REAL NOT NULL,
  cruise_speed_kts REAL NOT NULL,
  elapsed_sec REAL NOT NULL DEFAULT 0,
  total_sec REAL NOT NULL,
  status TEXT NOT NULL DEFAULT 'ACTIVE',
  started_at TEXT NOT NULL,
  completed_at TEXT
)`;

const aiMissionColumns: ColumnDefinitions = {
  copilot_hired_id: 'INTEGER DEFAULT NULL',
  server_session_id: 'TEXT DEFAULT NULL',
  base_amt: 'REAL DEFAULT NULL',
  lv15_amt: 'REAL DEFAULT NULL',
  p0p_amt: 'REAL DEFAULT NULL',
  d02_amt: 'REAL DEFAULT NULL',
  d02_pct: 'REAL DEFAULT NULL',
  d02_hired_id: 'INTEGER DEFAULT NULL',
  load_factor: 'REAL DEFAULT NULL',
  cargo_capacity_kg: 'REAL DEFAULT NULL',
  region_amt: 'REAL DEFAULT NULL',
  continent_amt: 'REAL DEFAULT NULL',
  weather_amt: 'REAL DEFAULT NULL',
  pilot_skill_amt: 'REAL DEFAULT NULL',
  dispatcher_skill_amt: 'REAL DEFAULT NULL',
  fuel_amt: 'REAL DEFAULT NULL',
};

export const ensureAiMissionsSchema = (db: Database): void => {
  db.exec(AI_MISSIONS_TABLE);
  addMissingColumns(db, 'ai_missions', aiMissionColumns);
  ensureAiCompletionReceiptSchema(db);
};

const ensureAiCompletionReceiptSchema = (db: Database): void =>
  addMissingColumns(db, 'ai_missions', { completion_receipt_json: 'TEXT DEFAULT NULL' });

export const ensureAiFlightHistorySchema = (db: Database): void => {
  db.exec(`
    CREATE TABLE IF NOT EXISTS ai_flight_history (
      session_id TEXT PRIMARY KEY,
      aircraft_instance_id TEXT NOT NULL,
      dep_icao TEXT NOT NULL,
      arr_icao TEXT NOT NULL,
      completed_at TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_ai_flight_history_aircraft_date ON ai_flight_history (aircraft_instance_id, completed_at);
  `);
};

/**
 * Deletes missions and flights older than 30 days. A crew's flights to the airport where its next mission begins are kept,
 * because the server can't send them again.
 */
export const pruneAiGameDetails = (db: Database): void => {
  db.exec(`
    DELETE FROM ai_missions WHERE status = 'DONE' AND datetime(completed_at) <= datetime('now', '-30 days');
    DELETE FROM ai_flight_history
    WHERE session_id NOT GLOB 'ai-search-ferry:*' AND datetime(completed_at) <= datetime('now', '-30 days');
  `);
};

/** Clears the details of crew flights older than 30 days. Their amounts stay, for the company's totals. */
export const pruneAiLogDetails = (db: Database): void => {
  db.exec(`
    UPDATE flight_log SET dep = '', arr = '', aircraft_id = '', mission_type = '',
      registration = NULL, landed_fpm = NULL, landing_grade = NULL, weather_cat = NULL, dep_lon = 0
    WHERE is_ai_mission = 1 AND (dep <> '' OR arr <> '') AND datetime(created_at) <= datetime('now', '-30 days')
  `);
};
