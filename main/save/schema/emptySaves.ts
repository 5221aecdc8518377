/**
 * Creates the two databases of an empty save. Newer tables and columns are missing here, because they are added whenever a save
 * is opened.
 */
import Sqlite from 'better-sqlite3';
import type { SaveName } from '../saveFiles.ts';

/**
 * Aircraft and employees need AUTOINCREMENT, so that no id is used twice: crews, missions and maintenance may still refer to a
 * deleted one.
 */
export const tableDefinitionsOfEmptySave: Readonly<Record<SaveName, string>> = {
  'game_state.db': `
    CREATE TABLE user_status (id INTEGER PRIMARY KEY, company_name TEXT, balance REAL, current_airport_icao TEXT,
      reputation INTEGER, loan_amount REAL, last_interest_date TEXT, xp INTEGER, level INTEGER, simbrief_id TEXT);
    CREATE TABLE owned_aircraft (id INTEGER PRIMARY KEY AUTOINCREMENT, aircraft_id TEXT, name TEXT, reg TEXT, type TEXT,
      category TEXT, range_nm REAL, image_key TEXT, status TEXT, parked_icao TEXT, hobbs_hours REAL, last_maintenance_at TEXT);
    CREATE TABLE hired_employees (hired_id INTEGER PRIMARY KEY AUTOINCREMENT, employee_id TEXT, name TEXT, name_kr TEXT,
      nationality TEXT, role TEXT, grade TEXT, gender TEXT, current_rating TEXT NOT NULL, current_level INTEGER,
      current_xp INTEGER, status TEXT, loyalty INTEGER DEFAULT 80, hired_at TEXT, last_paid_date TEXT DEFAULT CURRENT_DATE, skills TEXT);
    CREATE TABLE hubs (icao TEXT PRIMARY KEY, office_level INTEGER NOT NULL DEFAULT 1,
      transfer_count INTEGER NOT NULL DEFAULT 0, created_at TEXT NOT NULL DEFAULT (datetime('now')));
    CREATE TABLE visited_airports (icao TEXT PRIMARY KEY);
    CREATE TABLE airport_development (icao TEXT PRIMARY KEY, grade TEXT, total_invested REAL, last_invest_date TEXT);`,
  'flight_log.db': `
    CREATE TABLE flight_log (id INTEGER PRIMARY KEY, dep TEXT, arr TEXT, aircraft_id TEXT, base_reward REAL, fuel_cost REAL,
      landing_fee REAL, weather_mult REAL, region_bonus REAL, net_earned REAL, xp_gained INTEGER, landing_grade TEXT,
      created_at TEXT DEFAULT (datetime('now')));
    CREATE TABLE transaction_log (id INTEGER PRIMARY KEY, type TEXT, amount REAL, description TEXT,
      created_at TEXT DEFAULT (datetime('now')));
    CREATE TABLE settlement_log (interest REAL, salary REAL, parking_fee REAL, rent_fee REAL, total REAL, settled_at TEXT);
    CREATE TABLE gacha_log (id INTEGER PRIMARY KEY, employee_id TEXT, created_at TEXT DEFAULT (datetime('now')));`,
};

/** The file must not exist yet. */
export const createEmptySave = (filePath: string, name: SaveName): void => {
  const db = new Sqlite(filePath);
  try {
    db.exec(tableDefinitionsOfEmptySave[name]);
  } finally {
    db.close();
  }
};
