/** Reads and writes what the save holds about airports: hubs, visits, investments and the mission offers generated so far. */
import type { Database } from 'better-sqlite3';
import type { AirportInvestmentRow, AirportMissionsRow, HubRow } from '../../../rules/records/airports.ts';
import type { MissionCandidate, MissionGenerationContext } from '../../../rules/records/mission.ts';
import type { ComputerClockMs } from '../../../rules/times.ts';

export const readHubs = (db: Database): HubRow[] => db.prepare<[], HubRow>('SELECT * FROM hubs ORDER BY rowid').all();

/** Returns the oldest hub. The page, too, treats the oldest one as the main hub. */
export const readMainHub = (db: Database): string | null => readHubs(db)[0]?.icao ?? null;

export const addHub = (db: Database, icao: string): void => {
  db.prepare('INSERT OR IGNORE INTO hubs (icao) VALUES (?)').run(icao);
};

export const removeHub = (db: Database, icao: string): void => {
  db.prepare('DELETE FROM hubs WHERE icao = ?').run(icao);
};

export const addVisitedAirport = (db: Database, icao: string): void => {
  db.prepare('INSERT OR IGNORE INTO visited_airports (icao) VALUES (?)').run(icao);
};

export const readAirportDevelopment = (db: Database, icao: string): AirportInvestmentRow | null =>
  db.prepare<[string], AirportInvestmentRow>('SELECT * FROM airport_development WHERE icao = ?').get(icao) ?? null;

/** `today` is a date such as "2026-05-04". */
export const investInAirport = (db: Database, icao: string, amount: number, today: string): void => {
  db.prepare(
    `INSERT INTO airport_development (icao, grade, total_invested, last_invest_date) VALUES (?, 'C', ?, ?)
     ON CONFLICT (icao) DO UPDATE SET total_invested = total_invested + excluded.total_invested, last_invest_date = excluded.last_invest_date`,
  ).run(icao, amount, today);
};

const CACHED_AIRPORTS = 20;

export const readAirportMissionOffers = (db: Database, icao: string): AirportMissionsRow | null =>
  db
    .prepare<[string], AirportMissionsRow>('SELECT icao, mission_json, generated_at FROM airport_missions WHERE icao = ?')
    .get(icao) ?? null;

/** Stores an airport's mission offers. Only the 20 airports with the newest offers keep theirs. */
export const cacheAirportMissionOffers = (
  db: Database,
  icao: string,
  missions: readonly MissionCandidate[],
  now: ComputerClockMs,
  generatedAt: string,
  generationContext: MissionGenerationContext | null = null,
): void => {
  db.prepare(
    `INSERT INTO airport_missions (icao, mission_json, generated_at) VALUES (?, ?, ?)
     ON CONFLICT (icao) DO UPDATE SET mission_json = excluded.mission_json, generated_at = excluded.generated_at`,
  ).run(icao, JSON.stringify(generationContext ? { missions, generationContext } : missions), generatedAt);
  // Offers dated in the future were generated before the computer's clock was put back, and would push out all new ones. One
  // minute is allowed, because the page's clock may be slightly ahead.
  db.prepare('DELETE FROM airport_missions WHERE generated_at > ?').run(new Date(now + 60_000).toISOString());
  db.prepare(
    'DELETE FROM airport_missions WHERE icao NOT IN (SELECT icao FROM airport_missions ORDER BY generated_at DESC LIMIT ?)',
  ).run(CACHED_AIRPORTS);
};

export const clearAirportMissions = (db: Database, icao: string): void => {
  db.prepare('DELETE FROM airport_missions WHERE icao = ?').run(icao);
};
