import { expect, test } from 'vitest';
import { officeWeeklyRent } from './officeLevels.ts';

test.each([
  [2, 3, 'large_airport', 170_000],
  [2, 3.9, 'medium_airport', 110_000],
  [2, 3, 'small_airport', 50_000],
  [0, 3, 'large_airport', 24_000],
  [9, 3, 'large_airport', 300_000],
  [3, undefined, undefined, 200_000],
] as const)(
  'the weekly rent of an office depends on its level, the number of aircraft and the hub (level: %s, aircraft: %s, hub airport: %s, rent: %i dollars)',
  (level, aircraft, hubType, rent) => {
    expect(officeWeeklyRent(level, aircraft, hubType)).toBe(rent);
  },
);
