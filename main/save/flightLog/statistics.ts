/** Reads the histories of flights and money, and statistics about them, such as the longest flight. */
import type { Database } from 'better-sqlite3';
import type { CompanyBalanceInWeek, CompanyBalanceOnDay } from '../../../bridge/flightAndMoneyLogs.ts';
import type { FlightLogRow, NetWorth, SettlementRow } from '../../../rules/records/ledger.ts';

const byPlayer = '(is_ai_mission = 0 OR is_ai_mission IS NULL)';

/** Sorts by `datetime`, because the times are stored in different formats, which can't be compared as strings. */
const newestFirst = 'datetime(created_at) DESC, id DESC';

// In all functions here, a negative `limit` means all rows.

/** Returns the player's flights, and those of hired crews from the last 30 days. */
export const readRecentFlights = (db: Database, limit = 50): FlightLogRow[] =>
  db
    .prepare<[number], FlightLogRow>(
      `SELECT * FROM flight_log
       WHERE is_ai_mission IS NOT 1 OR COALESCE(datetime(created_at) > datetime('now', '-30 days'), 1)
       ORDER BY ${newestFirst} LIMIT ?`,
    )
    .all(limit);

export const readLogbook = (db: Database, limit = 100): FlightLogRow[] =>
  db.prepare<[number], FlightLogRow>(`SELECT * FROM flight_log WHERE ${byPlayer} ORDER BY ${newestFirst} LIMIT ?`).all(limit);

export const readWeeklySettlements = (db: Database, limit = 8): SettlementRow[] =>
  db.prepare<[number], SettlementRow>('SELECT * FROM settlement_log ORDER BY settled_at DESC LIMIT ?').all(limit);

/**
 * Returns the newest `limit` days, the oldest of them first. If it returned the company's first 730 days instead, a chart of them
 * would stop changing after two years.
 */
export const getNetWorthHistory = (db: Database, limit = 730): NetWorth[] =>
  db.prepare<[number], NetWorth>('SELECT date, net_worth FROM net_worth_history ORDER BY date DESC LIMIT ?').all(limit).reverse();

export const getFlownAircraftTypeCount = (db: Database): number =>
  db
    .prepare<[], number>(
      `SELECT COUNT(DISTINCT TRIM(aircraft_id)) FROM flight_log
       WHERE ${byPlayer} AND LOWER(TRIM(aircraft_id)) NOT IN ('', 'unknown')`,
    )
    .pluck()
    .get() ?? 0;

export const findMostVisitedAirport = (db: Database): { arr: string; cnt: number } | null =>
  db
    .prepare<[], { arr: string; cnt: number }>(
      `SELECT arr, COUNT(*) AS cnt FROM flight_log WHERE ${byPlayer} GROUP BY arr ORDER BY cnt DESC LIMIT 1`,
    )
    .get() ?? null;

export const findMostFlownAircraftType = (db: Database): { aircraft_id: string; cnt: number } | null =>
  db
    .prepare<[], { aircraft_id: string; cnt: number }>(
      `SELECT aircraft_id, COUNT(*) AS cnt FROM flight_log WHERE ${byPlayer} GROUP BY aircraft_id ORDER BY cnt DESC LIMIT 1`,
    )
    .get() ?? null;

export const findMostFlownRoute = (db: Database): { dep: string; arr: string; cnt: number } | null =>
  db
    .prepare<[], { dep: string; arr: string; cnt: number }>(
      `SELECT dep, arr, COUNT(*) AS cnt FROM flight_log
       WHERE ${byPlayer} AND dep IS NOT NULL AND arr IS NOT NULL GROUP BY dep, arr ORDER BY cnt DESC LIMIT 1`,
    )
    .get() ?? null;

export const findLongestFlight = (db: Database): { dep: string; arr: string; distance_nm: number } | null =>
  db
    .prepare<[], { dep: string; arr: string; distance_nm: number }>(
      `SELECT dep, arr, distance_nm FROM flight_log
       WHERE ${byPlayer} AND distance_nm IS NOT NULL ORDER BY distance_nm DESC LIMIT 1`,
    )
    .get() ?? null;

export const findHighestMissionPay = (db: Database): number | null =>
  db
    .prepare<[], number | null>("SELECT MAX(amount) FROM transaction_log WHERE type IN ('MISSION_REWARD', 'MISSION')")
    .pluck()
    .get() ?? null;

/** Returns one entry for each day on which money moved. `balance_end` is the highest balance of that day, not the last. */
export const readDailyBalanceAndChange = (db: Database): CompanyBalanceOnDay[] =>
  db
    .prepare<[], CompanyBalanceOnDay>(
      `SELECT date(created_at) AS date, SUM(amount) AS daily_change, MAX(balance_after) AS balance_end
       FROM transaction_log GROUP BY 1 ORDER BY 1`,
    )
    .all();

export const readWeeklyBalanceAndChange = (db: Database): CompanyBalanceInWeek[] =>
  db
    .prepare<[], CompanyBalanceInWeek>(
      `SELECT strftime('%Y-W%W', created_at) AS week, SUM(amount) AS weekly_change, MAX(balance_after) AS balance_end
       FROM transaction_log GROUP BY 1 ORDER BY 1`,
    )
    .all();
