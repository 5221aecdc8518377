import { expect, test } from 'vitest';
import { aiMissionExists, aiSearchDraw } from './chanceThatAirportHasMission.ts';

test("while a hired crew searches for a mission, the random number that belongs to an airport doesn't change", () => {
  expect([aiSearchDraw('a', 'kjfk'), aiSearchDraw('a', 'KJFK')]).toEqual([0.5717732168268412, 0.5717732168268412]);
});

test.each([
  ['small_airport', 0.3, true],
  ['medium_airport', 0.19, false],
  ['large_airport', 0.15, true],
  ['heliport', 0.999, false],
])(
  'a hired crew finds a mission at an airport only if a random number is high enough (airport type: %s, random number: %s, mission found: %s)',
  (type, draw, exists) => {
    expect(aiMissionExists(type, () => draw)).toBe(exists);
  },
);
