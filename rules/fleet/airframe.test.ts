import { expect, test } from 'vitest';
import { calcAircraftSellPrice } from './airframe.ts';

test.each([
  ['with all of its life, part of it added', 170, 170, 150, 500_000],
  ['with nothing left but added hours', 10, 170, 150, 1_000],
  ['all but worn out', 0.75, 150, 150, 3_000],
  ['of unknown life', 10, 0, 0, 5_000],
])('an aircraft of 1,000,000 %s sells for its share', (_, remaining, max, base, price) => {
  expect(calcAircraftSellPrice(1_000_000, remaining, max, base)).toBe(price);
});
