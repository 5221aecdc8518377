import { expect, test } from 'vitest';
import {
  generalMissionDistanceBands,
  getMissionCandidateBounds,
  isMissionDistanceAllowed,
  pickGeneralMissionDistance,
  targetDistance,
} from './missionDistanceAndSearchArea.ts';

test.each([
  [40, 40, 1000, true],
  [850, 40, 1000, true],
  [850.1, 40, 1000, false],
  // Without rounding, 0.85 x 104 would be a little less than 88.4, and this distance would be refused.
  [88.4, 40, 104, true],
  [39, 40, 1000, false],
  [100, null, 1000, false],
  [100, 40, null, false],
])(
  'a mission of %d NM is allowed only within the limits of the aircraft type (shortest mission: %s NM, range: %s NM)',
  (distance, minimum, range, allowed) => {
    expect(isMissionDistanceAllowed(distance, minimum, range)).toBe(allowed);
  },
);

test('the search for destinations covers every airport within the given distance', () => {
  const box = getMissionCandidateBounds(60, 10, 600);
  expect(box.maxLat).toBeCloseTo(70.0015, 3);
  expect(box.minLat).toBeCloseTo(49.9985, 3);
  // At 60° north the meridians are closer together, so the box is wider in degrees.
  expect(box.maxLon - 10).toBeCloseTo(20.324, 2);
  expect(getMissionCandidateBounds(0, 179, 100)).toMatchObject({ minLon: -180, maxLon: 180 });
  expect(getMissionCandidateBounds(85, 0, 600)).toMatchObject({ maxLat: 90, minLon: -180, maxLon: 180 });
  for (const [lat, distance] of [
    [91, 10],
    [0, -1],
    [Number.NaN, 10],
  ] as const) {
    expect(() => getMissionCandidateBounds(lat, 0, distance)).toThrow('Invalid mission candidate search');
  }
});

test('missions are divided by their distance into flights of up to one hour, up to three hours, and longer ones', () => {
  const bands = (min: number, max: number) =>
    generalMissionDistanceBands(min, max, 125, 'short').map((band) => [band.min, band.max, band.weight]);
  expect(bands(50, 600.7)).toEqual([
    [50, 72, 60],
    [73, 322, 30],
    [323, 600, 10],
  ]);
  expect(bands(100.5, 200)).toEqual([[101, 200, 30]]);
  expect(bands(600, 50)).toEqual([]);
});

/** Returns a replacement for `Math.random` that yields these values one after the other. */
const chances =
  (...values: number[]) =>
  () =>
    values.shift() ?? 0;

test('the distance profile of an aircraft type, such as "short" or "long", decides how far its missions go', () => {
  expect(pickGeneralMissionDistance(50, 600, 120, 'short', chances(0.6, 0))).toBe(71);
  expect(pickGeneralMissionDistance(50, 600, 120, 'short', chances(0.59, 0.999))).toBe(70);
  expect(pickGeneralMissionDistance(50, 600, 120, 'long', chances(0.4, 0.999))).toBe(600);
  expect(pickGeneralMissionDistance(600, 50, 120, 'long', chances())).toBeNull();
  expect(targetDistance(100, 400, 'medium', chances(0.2, 0.5))).toBe(250);
  expect(targetDistance(100, 400, 'medium', chances(0.7, 0.5))).toBe(350);
});
