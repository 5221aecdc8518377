import { expect, test } from 'vitest';
import { canPlayerAcquireAircraft, getMarketCategory, isSoldNew, salesAirportTypeFor } from './aircraftForSale.ts';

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
])(
  'the type of an aircraft decides in which category the market lists it, and at which airports it is sold (type: %s, category in the catalogue: %s, engines: %s, category in the market: %s, airports: %s)',
  (id, category, engines, heading, airport) => {
    expect(getMarketCategory(category, engines)).toBe(heading);
    expect(salesAirportTypeFor(id, category)).toBe(airport);
  },
);

test.each([
  ['SP002', 1, 0, true],
  ['SP002', 0, 0, false],
  ['SP002', 1, 1, false],
  ['ML001', 1, 0, false],
] as const)(
  'the market sells only some aircraft types new (type: %s, `is_new`: %d, `pilot_only`: %d, sold new: %s)',
  (aircraft_id, is_new, pilot_only, sold) => {
    expect(isSoldNew({ aircraft_id, is_new, pilot_only })).toBe(sold);
  },
);

const heavy = { category: 'Airliner', engine_count: 4, size: 'heavy' } as const;

test.each([
  [3, heavy, false],
  [4, heavy, true],
  [4, { category: 'Turboprop', engine_count: null, size: 'small' }, false],
  [0, { category: 'Turboprop', engine_count: 1, size: 'small' }, true],
  [5, { category: 'Single Piston', engine_count: 1, size: 'small' }, false],
  [-1, { category: 'Single Piston', engine_count: 1, size: 'small' }, false],
] as const)(
  "the player can buy or lease only aircraft that the player's pilot rating allows (index of the rating: %d, aircraft: %o, allowed: %s)",
  (rating, aircraft, allowed) => {
    expect(canPlayerAcquireAircraft(rating, aircraft)).toBe(allowed);
  },
);
