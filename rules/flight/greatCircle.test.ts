import { expect, test } from 'vitest';
import {
  calcBearing,
  createArc,
  greatCircleFlight,
  greatCirclePolyline,
  greatCircleRoute,
  haversineNm,
  interpolatePosition,
} from './greatCircle.ts';
import { canonicalLongitude, type PathPoint } from './longitudesOnRepeatingWorldMap.ts';

const tokyo = { lat: 35.55, lon: 139.78 };
const losAngeles = { lat: 33.94, lon: -118.41 };

const largestJump = (path: PathPoint[]): number =>
  Math.max(...path.map(([, lon], i) => Math.abs(lon - (path[i - 1]?.[1] ?? lon))));

test.each([
  ['one degree along the equator', 0, 0, 0, 1, 60.04],
  ['over the 180° meridian', 0, 179.5, 0, -179.5, 60.04],
  ['Tokyo to Los Angeles', 35.55, 139.78, 33.94, -118.41, 4760],
  ['opposite points, where rounding must not give NaN', 2.5, 0, -2.5, -180, 10807.28],
])('the distance between two positions is measured along the surface of the globe: %s', (_, lat1, lon1, lat2, lon2, nm) => {
  expect(haversineNm(lat1, lon1, lat2, lon2) / nm).toBeCloseTo(1, 3);
});

test('a position between two airports lies on the shorter way round the globe', () => {
  expect(interpolatePosition(tokyo, losAngeles, 0.5).lon).toBeCloseTo(-169.315);
  expect(interpolatePosition(losAngeles, tokyo, 0.9).lon).toBeCloseTo(149.961);
  expect(interpolatePosition({ lat: 10, lon: -20 }, { lat: 20, lon: 40 }, 0.25)).toEqual({ lat: 12.5, lon: -5 });
});

test('on a route over the 180° meridian, the longitudes continue beyond 180° instead of jumping to -180°', () => {
  const route = greatCircleRoute(tokyo, losAngeles);
  expect(route[0]).toEqual([35.55, 139.78]);
  expect(route.at(-1)?.[1]).toBeCloseTo(241.59);
  expect(largestJump(route)).toBeLessThan(3);
  expect(greatCircleRoute({ lat: 0, lon: 10 }, { lat: 0, lon: 20 }, 370).at(-1)?.[1]).toBeCloseTo(380);
});

test.each([
  ['a long route', tokyo, losAngeles],
  ['opposite points', { lat: 30, lon: 20 }, { lat: -30, lon: -160 }],
  ['the same place', tokyo, tokyo],
])('all points of a great-circle arc lie on the shortest route between its ends: %s', (_, from, to) => {
  const whole = haversineNm(from.lat, from.lon, to.lat, to.lon);
  const [lat, lon] = createArc(from, to).pointAt(0.25);
  expect(haversineNm(from.lat, from.lon, lat, lon)).toBeCloseTo(whole * 0.25, 3);
  expect(haversineNm(lat, lon, to.lat, to.lon)).toBeCloseTo(whole * 0.75, 3);
});

test('a route of several legs contains each waypoint only once', () => {
  const joint: PathPoint = [0, -170];
  const path = greatCirclePolyline([[0, 170], joint, [10, -160]]);
  expect(path.filter(([lat, lon]) => lat === 0 && canonicalLongitude(lon) === -170)).toEqual([[0, 190]]);
  expect(path.at(-1)).toEqual([10, 200]);
  expect(greatCirclePolyline([])).toEqual([]);
  expect(greatCirclePolyline([joint], 180)).toEqual([[0, 190]]);
});

test.each([
  [-3, 10],
  [Number.NaN, 10],
  [0.5, 15],
  [7, 20],
])(
  'an aircraft is shown on its route and faces its destination, even if its stored progress is invalid (progress: %d)',
  (progress, lon) => {
    const { route, aircraft, direction } = greatCircleFlight({ lat: 0, lon: 10 }, { lat: 0, lon: 20 }, progress);
    expect(aircraft[1]).toBeCloseTo(lon);
    expect(route).toContain(aircraft);
    expect(direction[1][1]).toBeGreaterThan(direction[0][1]);
    expect(route.map(([, each]) => each)).toEqual(route.map(([, each]) => each).toSorted((a, b) => a - b));
    expect(new Set(route.map(String)).size).toBe(route.length);
  },
);

test('the course between two places takes the short way over the 180° meridian', () => {
  expect(calcBearing({ lat: 0, lon: 179 }, { lat: 0, lon: -179 })).toBeCloseTo(90);
  expect(calcBearing({ lat: 0, lon: 0 }, { lat: 0, lon: -1 })).toBeCloseTo(270);
});
