/** Creates the small tables of the game state. */
import type { Database } from 'better-sqlite3';
import { readColumnNames } from './columns.ts';

/** Creates the table for what the page needs again after a restart of the program. */
export const ensureGameProgressSchema = (db: Database): void => {
  db.exec('CREATE TABLE IF NOT EXISTS game_progress (key TEXT PRIMARY KEY, value TEXT NOT NULL)');
};

/** The mission offers generated so far. Nothing is lost when they are deleted, because new ones can be generated. */
export const AIRPORT_MISSIONS_TABLE = `CREATE TABLE IF NOT EXISTS airport_missions (
  icao TEXT PRIMARY KEY,
  mission_json TEXT NOT NULL,
  generated_at TEXT NOT NULL
)`;

/** Lists the server's events about returned leased aircraft, so that the player is told of each only once. */
export const LEASE_RETURN_SEEN_TABLE = 'CREATE TABLE IF NOT EXISTS lease_return_seen (event_id INTEGER PRIMARY KEY)';

const INVENTORY_TABLE = `CREATE TABLE IF NOT EXISTS inventory (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  item_id TEXT NOT NULL,
  quantity INTEGER DEFAULT 1,
  acquired_at TEXT NOT NULL,
  source TEXT NOT NULL
)`;

/** Creates the inventory, or converts that of the oldest saves, whose rows have no id. */
export const ensureInventorySchema = (db: Database, now: string): void => {
  const columns = readColumnNames(db, 'inventory');
  if (columns.length === 0 || columns.includes('id')) {
    db.exec(INVENTORY_TABLE);
    return;
  }
  const convert = db.transaction(() => {
    db.exec('ALTER TABLE inventory RENAME TO inventory_legacy');
    db.exec(INVENTORY_TABLE);
    if (columns.includes('item_id') && columns.includes('qty')) {
      db.prepare(
        `INSERT INTO inventory (item_id, quantity, acquired_at, source)
         SELECT item_id, qty, ?, 'LEGACY_MIGRATION' FROM inventory_legacy WHERE qty > 0 AND item_id IS NOT NULL`,
      ).run(now);
    }
    db.exec('DROP TABLE inventory_legacy');
  });
  convert();
};

const USED_MARKET_TABLE = `CREATE TABLE used_aircraft_market (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  region_code TEXT NOT NULL,
  icao TEXT NOT NULL,
  aircraft_id TEXT NOT NULL,
  price REAL NOT NULL,
  price_new INTEGER NOT NULL DEFAULT 0,
  generated_at TEXT NOT NULL,
  expires_at TEXT NOT NULL,
  life_ratio REAL NOT NULL DEFAULT 0.45
)`;

/** Replaces an older layout by an empty table, since listings can be generated again at any time. */
export const ensureUsedMarketSchema = (db: Database): void => {
  const columns = readColumnNames(db, 'used_aircraft_market');
  if (columns.includes('region_code') && !columns.includes('condition')) return;
  db.exec(`DROP TABLE IF EXISTS used_aircraft_market; ${USED_MARKET_TABLE}`);
};
