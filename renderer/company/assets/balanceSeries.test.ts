import { expect, test } from 'vitest';
import type { TransactionRow } from '../../../rules/records/ledger.ts';
import { computeCashHistory, computeNetWorthHistory, sortNewestFirst, weekKey } from './balanceSeries.ts';
import { createSmoothPath, findAxisTicks } from './chartLine.ts';

const row = (id: number, created_at: string, amount: number) => ({ id, created_at, amount }) as TransactionRow;

test('the balance at the end of each day is computed backwards from the present balance', () => {
  // Some times in the save have a "T" before the hour, others a space. Compared as strings, 08:00 with a "T" would seem later
  // than 09:00 with a space.
  const rows = sortNewestFirst([
    row(3, '2026-03-01 10:00:00', -300),
    row(1, '2026-03-02T08:00:00.000Z', -500),
    row(2, '2026-03-02 09:00:00', 2000),
  ]);
  expect(rows.map(({ id }) => id)).toEqual([2, 1, 3]);
  expect(computeCashHistory(rows, 10_000)).toEqual({
    daily: [
      { label: '03-01', balance: 8500 },
      { label: '03-02', balance: 10_000 },
    ],
    weekly: [{ label: 'W10', balance: 10_000 }],
  });
});

test('the weekly chart shows the net worth on the last day of each week', () => {
  const days = ['2025-12-31', '2026-01-01', '2026-01-03', '2026-01-04'].map((date, net_worth) => ({ date, net_worth }));
  expect(computeNetWorthHistory(days).weekly).toEqual([
    { label: 'W53', balance: 0 },
    { label: 'W01', balance: 2 },
    { label: 'W02', balance: 3 },
  ]);
});

test.each([
  ['2025-03-08', '2025-W10'],
  ['2025-03-09', '2025-W11'],
  ['2025-01-01', '2025-W01'],
])('the date %s belongs to the week %s', (date, week) => expect(weekKey(date)).toBe(week));

test('the curve of a chart never rises above the highest value or falls below the lowest value', () => {
  expect(findAxisTicks([-400, 9500])).toEqual([-2500, 0, 2500, 5000, 7500, 10_000]);
  expect(findAxisTicks([0])).toEqual([0, 250]);
  const points = [
    [0, 5],
    [10, 9],
    [20, 9],
    [30, 1],
  ] as const;
  const numbers =
    createSmoothPath(points)
      .match(/[\d.]+/g)
      ?.map(Number) ?? [];
  const heights = numbers.filter((_, place) => place % 2 === 1);
  expect([Math.min(...heights), Math.max(...heights)]).toEqual([1, 9]);
});
