import { expect, test } from 'vitest';
import { aiMissionExists, aiSearchDraw } from './aiMissionDraw.ts';

test('a search always draws the same for an airport, however its code is written', () => {
  expect([aiSearchDraw('a', 'kjfk'), aiSearchDraw('a', 'KJFK')]).toEqual([0.5717732168268412, 0.5717732168268412]);
});

test.each([
  ['small_airport', 0.3, true],
  ['medium_airport', 0.19, false],
  ['large_airport', 0.15, true],
  ['heliport', 0.999, false],
])('a mission begins at a %s that draws %s: %s', (type, draw, exists) => {
  expect(aiMissionExists(type, () => draw)).toBe(exists);
});
