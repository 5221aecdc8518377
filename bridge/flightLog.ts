/** Lets the page read and write the logs of flights, money, weekly settlements and job candidates, and read statistics. */
import type { ColumnValues } from '../rules/records/columnTypes.ts';
import type { FlightLogRow, NetWorth, SettlementRow, TransactionRow } from '../rules/records/ledger.ts';
import { number, optional, record } from './checks.ts';
import { answersWith, noArguments, request, takesArguments, type UncheckedArgument } from './table.ts';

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
type Entry<Row> = UncheckedArgument<Partial<Row>, ColumnValues>;

// A negative limit means all rows.
const takesLimit = takesArguments<[limit?: number]>(optional(number));

export const flightLogAPI = {
  addFlight: request('flightlog:add-flight', takesArguments<[entry: Entry<FlightLogRow>]>(record), answersWith<true>()),
  /**
   * Adds a transaction. If the log already has a transaction with the same `source_key` and amount, only the type and description
   * of that transaction are changed. Returns false when the write failed.
   */
  addTransaction: request(
    'flightlog:add-transaction',
    takesArguments<[entry: Entry<TransactionRow>]>(record),
    answersWith<boolean>(),
  ),
  addGacha: request('flightlog:add-gacha', takesArguments<[entry: ColumnValues]>(record), answersWith<true>()),
  addSettlement: request('flightlog:add-settlement', takesArguments<[entry: Entry<SettlementRow>]>(record), answersWith<true>()),

  // Newest first.
  getRecentFlights: request('flightlog:get-recent-flights', takesLimit, answersWith<readonly FlightLogRow[]>()),
  getLogs: request('flightlog:get-logs', takesLimit, answersWith<readonly FlightLogRow[]>()),
  getTransactions: request('flightlog:get-transactions', takesLimit, answersWith<readonly TransactionRow[]>()),
  getSettlements: request('flightlog:get-settlements', takesLimit, answersWith<readonly SettlementRow[]>()),

  getFlownAircraftTypeCount: request('flightlog:get-flown-aircraft-type-count', noArguments, answersWith<number>()),
  getTopAirport: request('flightlog:get-top-airport', noArguments, answersWith<{ arr: string; cnt: number } | null>()),
  getTopAircraft: request(
    'flightlog:get-top-aircraft',
    noArguments,
    answersWith<{ aircraft_id: string; cnt: number; display_name: string } | null>(),
  ),
  getTopRoute: request('flightlog:get-top-route', noArguments, answersWith<{ dep: string; arr: string; cnt: number } | null>()),
  getLongestFlight: request(
    'flightlog:get-longest-flight',
    noArguments,
    answersWith<{ dep: string; arr: string; distance_nm: number } | null>(),
  ),
  getBestEarning: request('flightlog:get-best-earning', noArguments, answersWith<number | null>()),

  // Oldest first.
  getDailyBalance: request('flightlog:get-daily-balance', noArguments, answersWith<readonly DailyBalance[]>()),
  getWeeklyBalance: request('flightlog:get-weekly-balance', noArguments, answersWith<readonly WeeklyBalance[]>()),
  upsertNetWorth: request('flightlog:upsert-net-worth', takesArguments<[entry: NetWorth]>(record), answersWith<true>()),
  getNetWorthHistory: request('flightlog:get-net-worth-history', takesLimit, answersWith<readonly NetWorth[]>()),
} as const;
