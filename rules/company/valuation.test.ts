import { expect, test } from 'vitest';
import { calcTotalAssets } from './valuation.ts';

const type = { price_new: 300_000, total_life_hours: 150 };

// Of the aircraft: remaining and longest life.
test.each([
  ['half its life left', 75, 150, type, 150_000],
  ['its life extended by 30 hours', 105, 180, type, 150_000],
  ['only extended life left', 20, 180, type, 3_000],
  ['no life left', 0, 150, type, 3_000],
  ['a life that only the aircraft knows', 41, 100, { ...type, total_life_hours: null }, 123_000],
  ['a life that only the catalogue knows', 75, null, type, 150_000],
  ['a life that nobody knows', 35, null, { ...type, total_life_hours: null }, 60_000],
  ['a type without life', 75, 150, { ...type, total_life_hours: 0 }, 3_000],
  ['no place in the catalogue', 75, 150, undefined, 0],
])('an aircraft with %s is worth its share of the new price', (_, remaining_life_hours, max_life_hours, row, worth) => {
  const aircraft = { aircraft_id: 'SP002', lease_due_at: null, remaining_life_hours, max_life_hours };
  const leased = { ...aircraft, lease_due_at: '2026-11-01T00:00:00.000Z' };
  expect(calcTotalAssets(() => row, [aircraft, leased, aircraft], 1_000, 5_000)).toBe(2 * worth - 4_000);
});
