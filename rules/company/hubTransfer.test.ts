import { expect, test } from 'vitest';
import { getHubTransferCost } from './hubTransfer.ts';

// Payments above 0, refunds below.
test.each([
  ['small', 'small', 0, 5_000, 20_000],
  ['small', 'medium', 10_000, 10_000, 40_000],
  ['small', 'large', 30_000, 30_000, 120_000],
  ['medium', 'small', -10_000, -5_000, -5_000],
  ['medium', 'medium', 0, 10_000, 40_000],
  ['medium', 'large', 20_000, 20_000, 80_000],
  ['large', 'small', -20_000, -20_000, -20_000],
  ['large', 'medium', -10_000, -10_000, -10_000],
  ['large', 'large', 10_000, 10_000, 40_000],
])('a hub moves from a %s to a %s airport for %d at first, later for %d, from a large office for %d', (from, to, ...costs) => {
  const quotes = [
    getHubTransferCost(`${from}_airport`, `${to}_airport`, 1, false),
    getHubTransferCost(`${from}_airport`, `${to}_airport`, 0, true),
    getHubTransferCost(`${from}_airport`, `${to}_airport`, 6, true),
  ];
  expect(quotes).toEqual(costs.map((cost) => ({ amount: Math.abs(cost), isRefund: cost < 0, isFree: cost === 0 })));
});
