import { expect, test } from 'vitest';
import { calcAircraftSellPrice } from './aircraftLifetimeAndSellPrice.ts';

test.each([
  ['all of its life left, part of it added by mechanics', 170, 170, 150, 500_000],
  ['only added hours left', 10, 170, 150, 1_000],
  ['almost no life left', 0.75, 150, 150, 3_000],
  ['an unknown lifetime', 10, 0, 0, 5_000],
])('the selling price of an aircraft depends on its remaining life: %s', (_, remaining, max, base, price) => {
  expect(calcAircraftSellPrice(1_000_000, remaining, max, base)).toBe(price);
});
