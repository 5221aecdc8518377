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
])('a map section from longitude %d to %d covers these ranges between -180 and 180: %j', (west, east, intervals) => {
  expect(splitCanonicalLongitudeBounds(west, east).map(({ minLon, maxLon }) => [minLon, maxLon])).toEqual(intervals);
});

test('when lists of airports are merged, an airport that several lists contain keeps only its first entry', () => {
  const [west, east] = [
    { icao: 'NFFN', from: 'west' },
    { icao: 'NFFN', from: 'east' },
  ];
  expect(dedupeByIcao([[west], [{ icao: 'NFTF', from: 'east' }, east]])).toEqual([west, { icao: 'NFTF', from: 'east' }]);
});
