import { expect, test } from 'vitest';
import { haversineNm } from './greatCircle.ts';
import { isWithinAirport, radiusForAirportType } from './rulesByMissionPhase.ts';

test.each([
  ['small_airport', 2],
  ['medium_airport', 3],
  ['large_airport', 5],
  ['heliport', 2],
  [undefined, 2],
])('an aircraft counts as being at an airport of the type %s up to a distance of %i NM', (type, radiusNm) => {
  expect(radiusForAirportType(type)).toBe(radiusNm);
  const degrees = radiusNm / haversineNm(0, 0, 1, 0);
  expect(isWithinAirport(degrees - 1e-9, 0, 0, 0, radiusForAirportType(type))).toBe(true);
  expect(isWithinAirport(degrees + 1e-6, 0, 0, 0, radiusForAirportType(type))).toBe(false);
});
