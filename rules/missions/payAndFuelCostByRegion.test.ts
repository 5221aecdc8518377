/*
 * Checks the regional pay factor, the fuel price and the fuel cost that follows from this price.
 */
import { expect, test } from 'vitest';
import { calcFuelCost, departureFuelPrice, getRegionRewardMult } from './payAndFuelCostByRegion.ts';

test.each([
  ['RU', 59.9, 1],
  ['RU', 60, 1.2],
  ['RU', null, 1],
  ['FJ', 178, 1.2],
  ['KZ', 70, 1.15],
  ['KR', 126, 1],
  [null, null, 1],
])('the region of the destination can raise the pay (country: %s, longitude: %s°, factor: %d)', (country, lon, factor) => {
  expect(getRegionRewardMult(country, lon)).toBe(factor);
});

// The country is trimmed and put in upper case, and it takes precedence over the continent: ` cy `
// gets the European price despite `AS`.
test.each([
  [' cy ', 'AS', 1.27],
  ['GB', 'EU', 1.27],
  ['MX', 'NA', 1.19],
  ['AE', 'AS', 1.04],
  ['KR', 'as', 1.1],
  [null, 'AN', 1.2],
])('a litre of fuel in the country %s on the continent %s costs %d dollars', (country, continent, price) => {
  expect(departureFuelPrice(country, continent)).toBe(price);
});

test('the fuel cost depends on the fuel price in the country of departure', () => {
  // 1.5 hours at 120 litres and 1.27 dollars cost 228.6, rounded to 229.
  expect(calcFuelCost(1.5, 120, 'GB', 'EU')).toBe(229);
});
