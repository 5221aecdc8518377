/** Lets the page read and write the logs of flights, money, weekly settlements and job candidates, and read statistics. */
import type { ColumnValues } from '../rules/records/columnTypes.ts';
import type { FlightLogRow, NetWorth, SettlementRow, TransactionRow } from '../rules/records/ledger.ts';
import { absentOr, anyObject, number } from '../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  noArguments,
  requestChannel,
  type UncheckedArgument,
} from './channelDeclarations.ts';

interface BalanceChange {
  /** The highest balance of the day or week, and not the last one, despite the name. */
  readonly balance_end: number;
}
export interface CompanyBalanceOnDay extends BalanceChange {
  readonly date: string;
  readonly daily_change: number;
}
export interface CompanyBalanceInWeek extends BalanceChange {
  /** Such as "2026-W07"; weeks begin on Monday. */
  readonly week: string;
  readonly weekly_change: number;
}

/** A new row. Columns that it leaves out get their defaults. */
type Entry<Row> = UncheckedArgument<Partial<Row>, ColumnValues>;

// A negative limit means all rows.
const takesLimit = declareArguments<[limit?: number]>(absentOr(number));

export const flightLogAPI = {
  addFlight: requestChannel(
    'flightlog:add-flight',
    declareArguments<[entry: Entry<FlightLogRow>]>(anyObject),
    declareAnswerType<true>(),
  ),
  /**
   * Adds a transaction. If the log already has a transaction with the same `source_key` and amount, only the type and description
   * of that transaction are changed. Returns false when the write failed.
   */
  addTransaction: requestChannel(
    'flightlog:add-transaction',
    declareArguments<[entry: Entry<TransactionRow>]>(anyObject),
    declareAnswerType<boolean>(),
  ),
  addGacha: requestChannel('flightlog:add-gacha', declareArguments<[entry: ColumnValues]>(anyObject), declareAnswerType<true>()),
  addSettlement: requestChannel(
    'flightlog:add-settlement',
    declareArguments<[entry: Entry<SettlementRow>]>(anyObject),
    declareAnswerType<true>(),
  ),

  // Newest first.
  getRecentFlights: requestChannel('flightlog:get-recent-flights', takesLimit, declareAnswerType<readonly FlightLogRow[]>()),
  getLogs: requestChannel('flightlog:get-logs', takesLimit, declareAnswerType<readonly FlightLogRow[]>()),
  getTransactions: requestChannel('flightlog:get-transactions', takesLimit, declareAnswerType<readonly TransactionRow[]>()),
  getSettlements: requestChannel('flightlog:get-settlements', takesLimit, declareAnswerType<readonly SettlementRow[]>()),

  getFlownAircraftTypeCount: requestChannel('flightlog:get-flown-aircraft-type-count', noArguments, declareAnswerType<number>()),
  getTopAirport: requestChannel(
    'flightlog:get-top-airport',
    noArguments,
    declareAnswerType<{ arr: string; cnt: number } | null>(),
  ),
  getTopAircraft: requestChannel(
    'flightlog:get-top-aircraft',
    noArguments,
    declareAnswerType<{ aircraft_id: string; cnt: number; display_name: string } | null>(),
  ),
  getTopRoute: requestChannel(
    'flightlog:get-top-route',
    noArguments,
    declareAnswerType<{ dep: string; arr: string; cnt: number } | null>(),
  ),
  getLongestFlight: requestChannel(
    'flightlog:get-longest-flight',
    noArguments,
    declareAnswerType<{ dep: string; arr: string; distance_nm: number } | null>(),
  ),
  getBestEarning: requestChannel('flightlog:get-best-earning', noArguments, declareAnswerType<number | null>()),

  // Oldest first.
  getDailyBalance: requestChannel(
    'flightlog:get-daily-balance',
    noArguments,
    declareAnswerType<readonly CompanyBalanceOnDay[]>(),
  ),
  getWeeklyBalance: requestChannel(
    'flightlog:get-weekly-balance',
    noArguments,
    declareAnswerType<readonly CompanyBalanceInWeek[]>(),
  ),
  upsertNetWorth: requestChannel(
    'flightlog:upsert-net-worth',
    declareArguments<[entry: NetWorth]>(anyObject),
    declareAnswerType<true>(),
  ),
  getNetWorthHistory: requestChannel('flightlog:get-net-worth-history', takesLimit, declareAnswerType<readonly NetWorth[]>()),
} as const;
