/** Adds the columns that `owned_aircraft` has gained since the first saves. */
import type { Database } from 'better-sqlite3';
import { addMissingColumns, type ColumnDefinitions, readColumnNames } from './columns.ts';

const ownedAircraftColumns: ColumnDefinitions = {
  size: "TEXT NOT NULL DEFAULT 'small'",
  short_name: "TEXT NOT NULL DEFAULT ''",
  cargo_capacity_kg: 'INTEGER NOT NULL DEFAULT 0',
  max_pax: 'INTEGER NOT NULL DEFAULT 0',
  base_life_weeks: 'INTEGER',
  maintenance_cost: 'INTEGER',
  assigned_mechanic_id: 'INTEGER DEFAULT NULL',
  hub_visited: 'INTEGER NOT NULL DEFAULT 1',
  registration: 'TEXT DEFAULT NULL',
  reg_country: 'TEXT DEFAULT NULL',
  reg_date: 'TEXT DEFAULT NULL',
  prev_owner: 'TEXT DEFAULT NULL',
  remaining_life_base: 'REAL DEFAULT NULL',
  remaining_life_bonus: 'INTEGER NOT NULL DEFAULT 0',
  remaining_life_hours: 'REAL DEFAULT NULL',
  max_life_hours: 'REAL DEFAULT NULL',
  crew_required: 'INTEGER NOT NULL DEFAULT 1',
  dealer_icao: 'TEXT DEFAULT NULL',
  ferry_eta: 'TEXT DEFAULT NULL',
  is_mission_possible: 'INTEGER NOT NULL DEFAULT 1',
  craft_grade: 'TEXT DEFAULT NULL',
  hub_move_eta: 'TEXT DEFAULT NULL',
  ai_status: "TEXT NOT NULL DEFAULT 'IDLE'",
  hub_move_reserved: 'INTEGER NOT NULL DEFAULT 0',
  wait_after_mission: 'INTEGER NOT NULL DEFAULT 0',
  ai_status_backfilled: 'INTEGER NOT NULL DEFAULT 0',
  dispatch_countdown_until: 'TEXT DEFAULT NULL',
  life_hours_rebalanced_2026: 'INTEGER NOT NULL DEFAULT 0',
  life_hours_rebalanced_2026_v2: 'INTEGER NOT NULL DEFAULT 0',
  transit_from_icao: 'TEXT DEFAULT NULL',
  transit_to_icao: 'TEXT DEFAULT NULL',
  transit_eta: 'TEXT DEFAULT NULL',
  transit_started_at: 'TEXT DEFAULT NULL',
  transit_server_arrives_at: 'TEXT DEFAULT NULL',
  transit_from_lat: 'REAL DEFAULT NULL',
  transit_from_lon: 'REAL DEFAULT NULL',
  mission_count: 'INTEGER NOT NULL DEFAULT 0',
  server_instance_id: 'TEXT DEFAULT NULL',
  lease_due_at: 'TEXT DEFAULT NULL',
  lease_renewal_pending: 'INTEGER NOT NULL DEFAULT 0',
  lease_weekly_fee: 'INTEGER DEFAULT NULL',
};

export const ensureOwnedAircraftSchema = (db: Database): void => addMissingColumns(db, 'owned_aircraft', ownedAircraftColumns);

/** Adds the column for the state of a hired crew's search for its next mission. */
export const ensureAiSearchSchema = (db: Database): void =>
  addMissingColumns(db, 'owned_aircraft', { ai_search_json: 'TEXT DEFAULT NULL' });

/**
 * The old definition of `parked_icao`, which put each aircraft without a location at RKSI. A closing bracket is matched only
 * together with an opening one, because otherwise it ends the definition of the whole table.
 */
const LEGACY_LOCATION = /parked_icao\s+TEXT\s+NOT\s+NULL\s+DEFAULT\s+(?:(['"])RKSI\1|\((['"])RKSI\2\))/i;

/** Builds the table again if `parked_icao` has the old default, which SQLite can't remove. Returns whether that was needed. */
export const ensureOwnedAircraftLocationSchema = (db: Database): boolean => {
  const readStatements = (condition: string): string[] =>
    db.prepare<[], string>(`SELECT sql FROM sqlite_master WHERE sql IS NOT NULL AND ${condition} ORDER BY name`).pluck().all();
  const [created = ''] = readStatements("type = 'table' AND name = 'owned_aircraft'");
  if (!LEGACY_LOCATION.test(created)) return false;

  const indexes = readStatements("type = 'index' AND tbl_name = 'owned_aircraft'");
  const columns = readColumnNames(db, 'owned_aircraft')
    .map((name) => `"${name.replaceAll('"', '""')}"`)
    .join(', ');
  const rebuild = db.transaction(() => {
    db.exec('ALTER TABLE owned_aircraft RENAME TO owned_aircraft_legacy_rksi');
    // Unlike `exec`, `prepare` refuses a string with several statements, which a manipulated save could contain.
    db.prepare(created.replace(LEGACY_LOCATION, 'parked_icao TEXT')).run();
    db.exec(`INSERT INTO owned_aircraft (${columns}) SELECT ${columns} FROM owned_aircraft_legacy_rksi`);
    db.exec('DROP TABLE owned_aircraft_legacy_rksi');
    for (const index of indexes) db.prepare(index).run();
  });
  rebuild.immediate();
  return true;
};
