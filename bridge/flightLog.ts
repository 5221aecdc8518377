/** Flight, cash, draw and settlement logs, career statistics, net-worth history. */
import { number, optional, record } from './checks.ts';
import { answers, none, request, takes } from './table.ts';

type Row = Record<string, unknown>;

export const flightLogAPI = {
  addFlight: request('flightlog:add-flight', takes<[entry: Row]>(record), answers<true>()),
  addTransaction: request('flightlog:add-transaction', takes<[entry: Row]>(record), answers<boolean>()),
  addGacha: request('flightlog:add-gacha', takes<[entry: Row]>(record), answers<true>()),
  addSettlement: request('flightlog:add-settlement', takes<[entry: Row]>(record), answers<true>()),
  getRecentFlights: request('flightlog:get-recent-flights', takes<[limit?: number]>(optional(number)), answers<Row[]>()),
  getTransactions: request('flightlog:get-transactions', takes<[limit?: number]>(optional(number)), answers<Row[]>()),
  getSettlements: request('flightlog:get-settlements', takes<[limit?: number]>(optional(number)), answers<Row[]>()),
  getLogs: request('flightlog:get-logs', takes<[limit?: number]>(optional(number)), answers<Row[]>()),
  getFlownAircraftTypeCount: request('flightlog:get-flown-aircraft-type-count', none, answers<number>()),
  getTopAirport: request('flightlog:get-top-airport', none, answers<{ arr: string; cnt: number } | null>()),
  getTopAircraft: request(
    'flightlog:get-top-aircraft',
    none,
    answers<{ aircraft_id: string; cnt: number; display_name: string | null } | null>(),
  ),
  getLongestFlight: request(
    'flightlog:get-longest-flight',
    none,
    answers<{ dep: string; arr: string; distance_nm: number } | null>(),
  ),
  getBestEarning: request('flightlog:get-best-earning', none, answers<number | null>()),
  getTopRoute: request('flightlog:get-top-route', none, answers<{ dep: string; arr: string; cnt: number } | null>()),
  getDailyBalance: request(
    'flightlog:get-daily-balance',
    none,
    answers<{ date: string; daily_change: number; balance_end: number }[]>(),
  ),
  getWeeklyBalance: request(
    'flightlog:get-weekly-balance',
    none,
    answers<{ week: string; weekly_change: number; balance_end: number }[]>(),
  ),
  upsertNetWorth: request(
    'flightlog:upsert-net-worth',
    takes<[entry: { date: string; net_worth: number }]>(record),
    answers<true>(),
  ),
  getNetWorthHistory: request(
    'flightlog:get-net-worth-history',
    takes<[limit?: number]>(optional(number)),
    answers<{ date: string; net_worth: number }[]>(),
  ),
} as const;
