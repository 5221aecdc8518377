import { expect, test } from 'vitest';
import { formatCompactCurrency } from '../roundAndFormatDollars.ts';
import { getBuyPrice, refreshUsedMarketPrices, usedPurchasePrice } from './aircraftPrices.ts';

test.each([
  [250_000, 0, 250_000],
  [250_000, 0.1, 225_000],
  [11_000, 0.3, 7_700],
  [78_001, 0.03, 75_660],
])('a new aircraft with a list price of %d and a discount coupon of %d costs %d dollars', (price_new, coupon, price) => {
  expect(getBuyPrice({ price_new }, coupon)).toBe(price);
});

test('a used aircraft costs its listed price less the discount that the mechanics negotiate, in whole dollars', () => {
  expect(usedPurchasePrice(400_000, 0.08)).toBe(368_000);
  expect(usedPurchasePrice(10, 0.25)).toBe(8);
});

test("used aircraft on sale get a new price when the catalogue's prices change, and are removed if the catalogue has no price for them", () => {
  const listing = { aircraft_id: 'SP002', price: 63, price_new: 100, life_ratio: 0.625 };
  const listings = [
    { ...listing, id: 1 },
    { ...listing, id: 2, price: 62 },
    { ...listing, id: 3, price_new: 99 },
    { ...listing, id: 4, aircraft_id: 'SP003' },
    { ...listing, id: 5, aircraft_id: 'SP999' },
  ];
  const prices = new Map([
    ['SP002', 100],
    ['SP003', 0],
  ]);

  expect(refreshUsedMarketPrices(listings, prices)).toEqual({
    repriced: [
      { id: 2, price: 63, price_new: 100 },
      { id: 3, price: 63, price_new: 100 },
    ],
    withdrawn: [4, 5],
  });
});

test.each([
  [500, '$500.0'],
  [1_000, '$1.0k'],
  [1_150, '$1.2k'],
  [999_949, '$999.9k'],
  [999_950, '$1000.0k'],
  [1_000_000, '$1.0m'],
  [2_550_000, '$2.6m'],
])('an amount of %d dollars is shown in short as %s', (dollars, text) => {
  expect(formatCompactCurrency(dollars)).toBe(text);
});
