import { expect, test } from 'vitest';
import { getHubTransferCost } from './hubAirportChangeCost.ts';

// The last three columns are prices in dollars. Numbers below 0 are refunds.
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
])(
  'the price of moving the hub depends on both airports (from a %s to a %s one, first move: %d dollars, later moves: %d dollars, later moves with the largest office: %d dollars)',
  (from, to, ...costs) => {
    const quotes = [
      getHubTransferCost(`${from}_airport`, `${to}_airport`, 1, false),
      getHubTransferCost(`${from}_airport`, `${to}_airport`, 0, true),
      getHubTransferCost(`${from}_airport`, `${to}_airport`, 6, true),
    ];
    expect(quotes).toEqual(costs.map((cost) => ({ amount: Math.abs(cost), isRefund: cost < 0, isFree: cost === 0 })));
  },
);
