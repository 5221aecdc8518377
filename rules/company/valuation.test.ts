import { expect, test } from 'vitest';
import { calcTotalAssets } from './valuation.ts';

const type = { price_new: 300_000, total_life_hours: 150 };

// In each row, the two numbers after the text are the aircraft's remaining life and its maximum life, in hours.
test.each([
  ['half its life left', 75, 150, type, 150_000],
  ['its life extended by 30 hours', 105, 180, type, 150_000],
  ['only extended life left', 20, 180, type, 3_000],
  ['no life left', 0, 150, type, 3_000],
  ["a life that isn't in the catalogue", 41, 100, { ...type, total_life_hours: null }, 123_000],
  ['a life that is only in the catalogue', 75, null, type, 150_000],
  ['an unknown life', 35, null, { ...type, total_life_hours: null }, 60_000],
  ['a catalogue life of 0 hours', 75, 150, { ...type, total_life_hours: 0 }, 3_000],
  ["a type that isn't in the catalogue", 75, 150, undefined, 0],
])(
  "the remaining life of an aircraft decides how much it adds to the company's total assets: an aircraft with %s",
  (_, remaining_life_hours, max_life_hours, row, worth) => {
    const aircraft = { aircraft_id: 'SP002', lease_due_at: null, remaining_life_hours, max_life_hours };
    const leased = { ...aircraft, lease_due_at: '2026-11-01T00:00:00.000Z' };
    expect(calcTotalAssets(() => row, [aircraft, leased, aircraft], 1_000, 5_000)).toBe(2 * worth - 4_000);
  },
);
