import { expect, test } from 'vitest';
import { canPlayerAcquireAircraft, getMarketCategory, isSoldNew, salesAirportTypeFor } from './acquisition.ts';

test.each([
  ['SP002', 'Single Piston', 1, 'Single', 'small_airport'],
  ['MP001', 'Multi Piston', 2, 'Multi', 'medium_airport'],
  ['TP001', 'Turboprop', 1, 'Single', 'medium_airport'],
  ['TP010', 'Turboprop', null, 'Multi', 'medium_airport'],
  ['JT002', 'Jet', 2, 'Jet', 'medium_airport'],
  ['JT003', 'Jet', 2, 'Jet', 'large_airport'],
  ['AL002', 'Airliner', 2, 'Airliner', 'large_airport'],
  ['ML001', 'Military', 2, 'Military', 'large_airport'],
  ['DL001', 'Drone', 4, 'Jet', 'large_airport'],
])('%s (%s, %s engines) stands under %s and is sold at a %s', (id, category, engines, heading, airport) => {
  expect(getMarketCategory(category, engines)).toBe(heading);
  expect(salesAirportTypeFor(id, category)).toBe(airport);
});

test.each([
  ['SP002', 1, 0, true],
  ['SP002', 0, 0, false],
  ['SP002', 1, 1, false],
  ['ML001', 1, 0, false],
] as const)('%s with is_new %d and pilot_only %d is sold new: %s', (aircraft_id, is_new, pilot_only, sold) => {
  expect(isSoldNew({ aircraft_id, is_new, pilot_only })).toBe(sold);
});

const heavy = { category: 'Airliner', engine_count: 4, size: 'heavy' } as const;

test.each([
  [3, heavy, false],
  [4, heavy, true],
  [4, { category: 'Turboprop', engine_count: null, size: 'small' }, false],
  [0, { category: 'Turboprop', engine_count: 1, size: 'small' }, true],
  [5, { category: 'Single Piston', engine_count: 1, size: 'small' }, false],
  [-1, { category: 'Single Piston', engine_count: 1, size: 'small' }, false],
] as const)('a player of rating %d may acquire %o: %s', (rating, aircraft, allowed) => {
  expect(canPlayerAcquireAircraft(rating, aircraft)).toBe(allowed);
});
