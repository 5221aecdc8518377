import { expect, test } from 'vitest';
import { dedupeByIcao, splitCanonicalLongitudeBounds } from './worldCopies.ts';

test.each([
  [
    170,
    190,
    [
      [170, 180],
      [-180, -170],
    ],
  ],
  [
    -190,
    -170,
    [
      [170, 180],
      [-180, -170],
    ],
  ],
  [
    170,
    -170,
    [
      [170, 180],
      [-180, -170],
    ],
  ],
  [-200, 170, [[-180, 180]]],
  [350, 400, [[-10, 40]]],
  [100, 100, [[100, 100]]],
  [
    180,
    200,
    [
      [180, 180],
      [-180, -160],
    ],
  ],
  [Number.NaN, 10, []],
])('a view from %d to %d degrees shows %j', (west, east, intervals) => {
  expect(splitCanonicalLongitudeBounds(west, east).map(({ minLon, maxLon }) => [minLon, maxLon])).toEqual(intervals);
});

test('an airport of two lists is the one of the first', () => {
  const [west, east] = [
    { icao: 'NFFN', from: 'west' },
    { icao: 'NFFN', from: 'east' },
  ];
  expect(dedupeByIcao([[west], [{ icao: 'NFTF', from: 'east' }, east]])).toEqual([west, { icao: 'NFTF', from: 'east' }]);
});
