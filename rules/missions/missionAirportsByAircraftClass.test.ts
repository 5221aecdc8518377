/*
 * Covers how aircraft are sorted into mission classes and which airports they may use. Class and
 * airport list are independent checks: one looks at the category and the hub, the other only at
 * the aircraft's own list of sizes.
 */
import { expect, test } from 'vitest';
import {
  canOperateAtAirport,
  getAircraftCategory,
  getNextCategory,
  getTopCategory,
  isMissionDestinationAllowed,
  minAllowedAirportType,
} from './missionAirportsByAircraftClass.ts';
import { exampleAircraftType, exampleAirliner, exampleOwnedAircraft } from './testAircraft.ts';

// Engines count only for a turboprop, and a missing number is taken as one. Unknown categories
// fall to the lowest class.
test.each([
  ['Turboprop', undefined, 'Single'],
  ['Turboprop', 2, 'Multi'],
  ['Single Piston', 4, 'Single'],
  ['Multi', 1, 'Multi'],
  ['Drone', 4, 'Single'],
])('an aircraft of the category %s with %s engines flies missions of the class %s', (category, engines, missionClass) => {
  expect(getAircraftCategory(category, engines)).toBe(missionClass);
});

test("the highest aircraft class in the company's fleet decides the class of the offered missions", () => {
  const fleet = [
    exampleOwnedAircraft(),
    exampleOwnedAircraft({ aircraft_id: 'AL002', type: 'Single Piston' }),
    exampleOwnedAircraft({ aircraft_id: '?', type: 'Jet' }),
  ];
  expect(getTopCategory(fleet, [exampleAircraftType(), exampleAirliner])).toBe('Airliner');
  // Without catalogue rows, the class comes from each aircraft's `type`, where Jet is the highest.
  // The Airliner above therefore stems from a catalogue row, which takes precedence over `type`.
  expect(getTopCategory(fleet, [])).toBe('Jet');
  expect(getTopCategory([], [])).toBe('Single');
  expect(getNextCategory('Airliner')).toBe('Airliner');
});

// One unknown entry, such as heliport, voids the whole list instead of being skipped. The smallest
// size is found by size, not by position in the list.
test.each([
  [' medium , small ', 'small_airport', true, 'small'],
  ['large', 'small_airport', false, 'large'],
  ['small,heliport', 'small_airport', false, null],
  ['small', 'heliport', false, 'small'],
  ['', 'small_airport', false, null],
])(
  'an aircraft can use only the types of airports in its list (list: "%s", airport: %s)',
  (csv, airportType, allowed, smallest) => {
    expect(canOperateAtAirport(csv, airportType)).toBe(allowed);
    expect(minAllowedAirportType(csv)).toBe(smallest);
  },
);

test('missions of the lowest class lead to a large airport only when this airport is the hub', () => {
  const large = { icao: 'RKSI', type: 'large_airport' };
  expect(isMissionDestinationAllowed('Single', large, 'RKSI')).toBe(true);
  // A null hub equals no airport code, so the exception can't apply.
  expect(isMissionDestinationAllowed('Single', large, null)).toBe(false);
  expect(isMissionDestinationAllowed('Jet', large, null)).toBe(true);
});
