/** Adds the columns and tables that the flight log has gained since the first saves. */
import type { Database } from 'better-sqlite3';
import { addMissingColumns } from './columns.ts';

export const ensureFlightLogSchema = (db: Database): void => {
  addMissingColumns(db, 'flight_log', {
    lighting_fee: 'REAL NOT NULL DEFAULT 0',
    dep_lon: 'REAL DEFAULT 0',
    distance_nm: 'REAL DEFAULT 0',
    flight_time_min: 'REAL DEFAULT 0',
    registration: 'TEXT DEFAULT NULL',
    landed_fpm: 'INTEGER DEFAULT NULL',
    weather_cat: 'TEXT DEFAULT NULL',
    mission_type: 'TEXT DEFAULT NULL',
    is_check_ride: 'INTEGER DEFAULT 0',
    is_ai_mission: 'INTEGER DEFAULT 0',
  });
  addMissingColumns(db, 'settlement_log', {
    landing_fee: 'REAL NOT NULL DEFAULT 0',
    lighting_fee: 'REAL NOT NULL DEFAULT 0',
  });
  addMissingColumns(db, 'transaction_log', { balance_after: 'REAL DEFAULT 0' });
};

/** Adds the `source_key`, which keeps a flight from being stored twice. To be called before a flight is added. */
export const addUniqueFlightKeyColumn = (db: Database): void => {
  addMissingColumns(db, 'flight_log', { source_key: 'TEXT DEFAULT NULL' });
  db.exec('CREATE UNIQUE INDEX IF NOT EXISTS uq_flight_source_key ON flight_log (source_key)');
};

/** Adds the `recovery_session_id`, which keeps a flight from being stored twice when the server reports it repeatedly. */
export const addServerFlightIdColumn = (db: Database): void => {
  addMissingColumns(db, 'flight_log', { recovery_session_id: 'TEXT DEFAULT NULL' });
  db.exec('CREATE UNIQUE INDEX IF NOT EXISTS uq_flight_recovery_session ON flight_log (recovery_session_id)');
};

/** Adds the `source_key`, which keeps a payment from being stored twice when the server repeats its reply. */
export const ensureCashHistorySchema = (db: Database): void => {
  addMissingColumns(db, 'transaction_log', { source_key: 'TEXT DEFAULT NULL' });
  db.exec('CREATE UNIQUE INDEX IF NOT EXISTS uq_transaction_source_key ON transaction_log (source_key)');
};

export const ensureNetWorthHistorySchema = (db: Database): void => {
  db.exec(`CREATE TABLE IF NOT EXISTS net_worth_history (
    date TEXT PRIMARY KEY,
    net_worth REAL NOT NULL,
    updated_at TEXT NOT NULL DEFAULT (datetime('now'))
  )`);
};
