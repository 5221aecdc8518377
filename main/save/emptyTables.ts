/** What is emptied before another company begins. */
import type { Database } from 'better-sqlite3';

/** The company in the game state. Investments, and what the player has seen already, are none of it. */
export const gameTables = [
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

/** Old saves lack some of them. */
export const emptyTables = (db: Database, names: readonly string[]): void => {
  const present = db.prepare<[], string>("SELECT name FROM sqlite_master WHERE type = 'table'").pluck().all();
  for (const name of names) if (present.includes(name)) db.exec(`DELETE FROM ${name}`);
};
