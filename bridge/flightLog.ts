/** Lets the page read and write the logs of flights, money, recruitment draws and weekly settlements, and read statistics. */
import type { ColumnValues } from '../rules/records/columns.ts';
import type { FlightLogRow, NetWorth, SettlementRow, TransactionRow } from '../rules/records/ledger.ts';
import { number, optional, record } from './checks.ts';
import { answers, none, request, takes, type Unjudged } from './table.ts';

interface BalanceChange {
  /** The highest balance of the day or week, and not the last one, despite the name. */
  readonly balance_end: number;
}
export interface DailyBalance extends BalanceChange {
  readonly date: string;
  readonly daily_change: number;
}
export interface WeeklyBalance extends BalanceChange {
  /** Such as "2026-W07"; weeks begin on Monday. */
  readonly week: string;
  readonly weekly_change: number;
}

/** A new row. Columns that it leaves out get their defaults. */
type Entry<Row> = Unjudged<Partial<Row>, ColumnValues>;

// A negative limit means all rows.
const takesLimit = takes<[limit?: number]>(optional(number));

export const flightLogAPI = {
  addFlight: request('flightlog:add-flight', takes<[entry: Entry<FlightLogRow>]>(record), answers<true>()),
  /**
   * Adds a transaction. If the log already has a transaction with the same `source_key` and amount, only the type and description
   * of that transaction are changed. Returns false when the write failed.
   */
  addTransaction: request('flightlog:add-transaction', takes<[entry: Entry<TransactionRow>]>(record), answers<boolean>()),
  addGacha: request('flightlog:add-gacha', takes<[entry: ColumnValues]>(record), answers<true>()),
  addSettlement: request('flightlog:add-settlement', takes<[entry: Entry<SettlementRow>]>(record), answers<true>()),

  // Newest first.
  getRecentFlights: request('flightlog:get-recent-flights', takesLimit, answers<readonly FlightLogRow[]>()),
  getLogs: request('flightlog:get-logs', takesLimit, answers<readonly FlightLogRow[]>()),
  getTransactions: request('flightlog:get-transactions', takesLimit, answers<readonly TransactionRow[]>()),
  getSettlements: request('flightlog:get-settlements', takesLimit, answers<readonly SettlementRow[]>()),

  getFlownAircraftTypeCount: request('flightlog:get-flown-aircraft-type-count', none, answers<number>()),
  getTopAirport: request('flightlog:get-top-airport', none, answers<{ arr: string; cnt: number } | null>()),
  getTopAircraft: request(
    'flightlog:get-top-aircraft',
    none,
    answers<{ aircraft_id: string; cnt: number; display_name: string } | null>(),
  ),
  getTopRoute: request('flightlog:get-top-route', none, answers<{ dep: string; arr: string; cnt: number } | null>()),
  getLongestFlight: request(
    'flightlog:get-longest-flight',
    none,
    answers<{ dep: string; arr: string; distance_nm: number } | null>(),
  ),
  getBestEarning: request('flightlog:get-best-earning', none, answers<number | null>()),

  // Oldest first.
  getDailyBalance: request('flightlog:get-daily-balance', none, answers<readonly DailyBalance[]>()),
  getWeeklyBalance: request('flightlog:get-weekly-balance', none, answers<readonly WeeklyBalance[]>()),
  upsertNetWorth: request('flightlog:upsert-net-worth', takes<[entry: NetWorth]>(record), answers<true>()),
  getNetWorthHistory: request('flightlog:get-net-worth-history', takesLimit, answers<readonly NetWorth[]>()),
} as const;
