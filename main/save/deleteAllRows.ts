/** Empties the tables of the old company before another one begins. */
import type { Database } from 'better-sqlite3';

/**
 * The tables of `game_state.db` that a new company must not inherit. Other tables are kept, such as the one for investments in
 * airports.
 */
export const perCompanyTables = [
  'hired_employees',
  'owned_aircraft',
  'hubs',
  'emails',
  'inventory',
  'visited_airports',
  'ai_missions',
  'used_aircraft_market',
  'user_status',
  'airport_missions',
] as const;

/** Empties the named tables. Skips those that an old save lacks. */
export const deleteAllRows = (db: Database, names: readonly string[]): void => {
  const present = db.prepare<[], string>("SELECT name FROM sqlite_master WHERE type = 'table'").pluck().all();
  for (const name of names) if (present.includes(name)) db.exec(`DELETE FROM ${name}`);
};
