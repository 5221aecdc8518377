/** The histories of the career: what their tables gained since the first saves. */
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

/** The key names a flight, so that it is written once. Added with the first flight that has one. */
export const ensureFlightKeys = (db: Database): void => {
  addMissingColumns(db, 'flight_log', { source_key: 'TEXT DEFAULT NULL' });
  db.exec('CREATE UNIQUE INDEX IF NOT EXISTS uq_flight_source_key ON flight_log (source_key)');
};

/** Flights that only the server has kept: the session names each of them. Added with the first. */
export const ensureRecoveryKeys = (db: Database): void => {
  addMissingColumns(db, 'flight_log', { recovery_session_id: 'TEXT DEFAULT NULL' });
  db.exec('CREATE UNIQUE INDEX IF NOT EXISTS uq_flight_recovery_session ON flight_log (recovery_session_id)');
};

/** The key names a movement of money: a repeated reply of the server adds no second row. */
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
