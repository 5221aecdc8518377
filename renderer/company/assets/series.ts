/** The company's money over time, by days and by weeks, as the chart draws it. */
import type { NetWorth, TransactionRow } from '../../../rules/records/ledger.ts';
import { parseUtcTimestamp } from '../../time/localDays.ts';

export interface ChartPoint {
  readonly label: string;
  readonly balance: number;
}

export interface Series {
  readonly daily: readonly ChartPoint[];
  readonly weekly: readonly ChartPoint[];
}

const DAY_MS = 86_400_000;

/**
 * Of a date such as "2026-02-14": "2026-W07". Weeks begin on Sunday, the first with the year. Whole days: cash and net
 * worth of a Saturday belong to the same week.
 */
export const weekKey = (date: string): string => {
  const year = date.slice(0, 4);
  const newYear = new Date(`${year}-01-01T00:00:00Z`);
  const days = (Date.parse(`${date}T00:00:00Z`) - newYear.getTime()) / DAY_MS;
  return `${year}-W${String(Math.ceil((days + newYear.getUTCDay() + 1) / 7)).padStart(2, '0')}`;
};

/** The date is in UTC. */
type Close = readonly [date: string, value: number];

/** Takes them newest first: of a day or a week the first one counts. */
const plot = (closes: Iterable<Close>): Series => {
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

/** Two ways of writing a time are in the save, and by their texts one comes before the other. */
export const newestFirst = (rows: readonly TransactionRow[]): readonly TransactionRow[] =>
  rows
    .map((row) => ({ row, time: timeOf(row) }))
    .sort((a, b) => b.time - a.time || b.row.id - a.row.id)
    .map(({ row }) => row);

/** Reckoned back from today's balance. */
export const plotCash = (rows: readonly TransactionRow[], balance: number): Series => {
  let after = balance;
  return plot(
    rows.map(({ created_at, amount }) => {
      const close = [created_at.slice(0, 10), after] as const;
      after -= amount;
      return close;
    }),
  );
};

export const plotNetWorth = (rows: readonly NetWorth[]): Series =>
  plot(rows.map(({ date, net_worth }) => [date, net_worth] as const).sort(([a], [b]) => (a < b ? 1 : -1)));
