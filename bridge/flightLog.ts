/** Lets the page read and write the logs of flights, money, weekly settlements and job candidates, and read statistics. */
import type { ColumnValues } from '../rules/records/columnTypes.ts';
import type { FlightLogRow, NetWorth, SettlementRow, TransactionRow } from '../rules/records/ledger.ts';
import { anyRecord, number, optional } from './argumentChecks.ts';
import { declareAnswer, declareArguments, noArguments, requestChannel, type UncheckedArgument } from './channelDeclarations.ts';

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
const takesLimit = declareArguments<[limit?: number]>(optional(number));

export const flightLogAPI = {
  addFlight: requestChannel(
    'flightlog:add-flight',
    declareArguments<[entry: Entry<FlightLogRow>]>(anyRecord),
    declareAnswer<true>(),
  ),
  /**
   * Adds a transaction. If the log already has a transaction with the same `source_key` and amount, only the type and description
   * of that transaction are changed. Returns false when the write failed.
   */
  addTransaction: requestChannel(
    'flightlog:add-transaction',
    declareArguments<[entry: Entry<TransactionRow>]>(anyRecord),
    declareAnswer<boolean>(),
  ),
  addGacha: requestChannel('flightlog:add-gacha', declareArguments<[entry: ColumnValues]>(anyRecord), declareAnswer<true>()),
  addSettlement: requestChannel(
    'flightlog:add-settlement',
    declareArguments<[entry: Entry<SettlementRow>]>(anyRecord),
    declareAnswer<true>(),
  ),

  // Newest first.
  getRecentFlights: requestChannel('flightlog:get-recent-flights', takesLimit, declareAnswer<readonly FlightLogRow[]>()),
  getLogs: requestChannel('flightlog:get-logs', takesLimit, declareAnswer<readonly FlightLogRow[]>()),
  getTransactions: requestChannel('flightlog:get-transactions', takesLimit, declareAnswer<readonly TransactionRow[]>()),
  getSettlements: requestChannel('flightlog:get-settlements', takesLimit, declareAnswer<readonly SettlementRow[]>()),

  getFlownAircraftTypeCount: requestChannel('flightlog:get-flown-aircraft-type-count', noArguments, declareAnswer<number>()),
  getTopAirport: requestChannel('flightlog:get-top-airport', noArguments, declareAnswer<{ arr: string; cnt: number } | null>()),
  getTopAircraft: requestChannel(
    'flightlog:get-top-aircraft',
    noArguments,
    declareAnswer<{ aircraft_id: string; cnt: number; display_name: string } | null>(),
  ),
  getTopRoute: requestChannel(
    'flightlog:get-top-route',
    noArguments,
    declareAnswer<{ dep: string; arr: string; cnt: number } | null>(),
  ),
  getLongestFlight: requestChannel(
    'flightlog:get-longest-flight',
    noArguments,
    declareAnswer<{ dep: string; arr: string; distance_nm: number } | null>(),
  ),
  getBestEarning: requestChannel('flightlog:get-best-earning', noArguments, declareAnswer<number | null>()),

  // Oldest first.
  getDailyBalance: requestChannel('flightlog:get-daily-balance', noArguments, declareAnswer<readonly DailyBalance[]>()),
  getWeeklyBalance: requestChannel('flightlog:get-weekly-balance', noArguments, declareAnswer<readonly WeeklyBalance[]>()),
  upsertNetWorth: requestChannel(
    'flightlog:upsert-net-worth',
    declareArguments<[entry: NetWorth]>(anyRecord),
    declareAnswer<true>(),
  ),
  getNetWorthHistory: requestChannel('flightlog:get-net-worth-history', takesLimit, declareAnswer<readonly NetWorth[]>()),
} as const;
