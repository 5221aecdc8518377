/** Computes the company's cash and net worth by days and by weeks, for the chart. */
import type { NetWorth, TransactionRow } from '../../../rules/records/ledger.ts';
import { parseUtcTimestamp } from '../../time/localDays.ts';

export interface ChartPoint {
  readonly label: string;
  readonly balance: number;
}

export interface BalanceSeries {
  readonly daily: readonly ChartPoint[];
  readonly weekly: readonly ChartPoint[];
}

const DAY_MS = 86_400_000;

/**
 * Returns the week of a date: "2026-W07" for "2026-02-14". Weeks begin on Sunday, but the first week of a year begins on New
 * Year's Day. `date` must not contain a time.
 */
export const weekKey = (date: string): string => {
  const year = date.slice(0, 4);
  const newYear = new Date(`${year}-01-01T00:00:00Z`);
  const days = (Date.parse(`${date}T00:00:00Z`) - newYear.getTime()) / DAY_MS;
  return `${year}-W${String(Math.ceil((days + newYear.getUTCDay() + 1) / 7)).padStart(2, '0')}`;
};

/** The last value of a day. The date is in UTC. */
type Close = readonly [date: string, value: number];

/** Returns the last value of each day and of each week. `closes` must be sorted from newest to oldest. */
const plot = (closes: Iterable<Close>): BalanceSeries => {
  const closeBy = (all: Iterable<Close>, keyOf: (date: string) => string): ReadonlyMap<string, number> => {
    const last = new Map<string, number>();
    for (const [date, value] of all) {
      const key = keyOf(date);
      if (!last.has(key)) last.set(key, value);
    }
    return last;
  };
  const points = (last: ReadonlyMap<string, number>): ChartPoint[] =>
    [...last].sort(([a], [b]) => (a < b ? -1 : 1)).map(([key, balance]) => ({ label: key.slice(5), balance }));
  const days = closeBy(closes, (date) => date);
  return { daily: points(days), weekly: points(closeBy(days, weekKey)) };
};

const timeOf = ({ created_at }: TransactionRow): number => parseUtcTimestamp(created_at)?.getTime() ?? 0;

/** Sorts by the parsed times. The strings can't be compared, because some have a "T" before the hour, and others a space. */
export const sortNewestFirst = (rows: readonly TransactionRow[]): readonly TransactionRow[] =>
  rows
    .map((row) => ({ row, time: timeOf(row) }))
    .sort((a, b) => b.time - a.time || b.row.id - a.row.id)
    .map(({ row }) => row);

/** Computes the earlier balances backwards from the current `balance`. */
export const computeCashHistory = (rows: readonly TransactionRow[], balance: number): BalanceSeries => {
  let after = balance;
  return plot(
    rows.map(({ created_at, amount }) => {
      const close = [created_at.slice(0, 10), after] as const;
      after -= amount;
      return close;
    }),
  );
};

export const computeNetWorthHistory = (rows: readonly NetWorth[]): BalanceSeries =>
  plot(rows.map(({ date, net_worth }) => [date, net_worth] as const).sort(([a], [b]) => (a < b ? 1 : -1)));
