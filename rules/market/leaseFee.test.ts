import { expect, test } from 'vitest';
import { parseServerTimeMs, type ServerMs } from '../times.ts';
import { calculateLeaseWeeklyFee, leaseBaseFee } from './leaseFee.ts';

const rebalance = parseServerTimeMs('2026-10-23T13:30:00.000Z');

test.each([
  ['TP004', 1, 48_328, 51_000],
  ['AL021', 1, 3_590_472, 9_000_000],
  ['SP006', 2_000_000, 139_460, 23_112],
  ['TP099', 90_000, 18_000, 18_000],
  ['TP099', 250_000, 36_224, 36_224],
  ['AL099', 600_000_000, 6_000_000, 6_000_000],
])(
  "the weekly fee for a leased aircraft changed when the game's economy was rebalanced (type: %s, catalogue price: %d, earlier fee: %d, new fee: %d)",
  (id, price, before, after) => {
    expect(leaseBaseFee(id, price, { now: (rebalance - 1) as ServerMs })).toBe(before);
    expect(leaseBaseFee(id, price, { now: rebalance })).toBe(after);
  },
);

test('a skill of the HR staff lowers the weekly fee for a leased aircraft', () => {
  expect(calculateLeaseWeeklyFee(0, 0.03, 'SP006', { now: rebalance })).toBe(22_418);
});
