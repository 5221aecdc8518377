import { expect, test } from 'vitest';
import { quoteTravel } from './travel.ts';

const here = { lat: 37, lon: 127 };
/** 250 miles north. */
const there = { lat: 37 + 250 / 60.0405, lon: 127 };
const jet = { parked_icao: 'AAAA', category: 'Jet' } as const;

const wish = {
  currentIcao: 'AAAA',
  icao: 'BBBB',
  from: here,
  to: there,
  assigned: jet,
  isWithAircraft: false,
  balance: 125,
};

test.each([
  ['alone half a dollar a mile', {}, 125, true, null],
  ['with an aircraft its fuel', { isWithAircraft: true, balance: 939 }, 940, false, jet],
  [
    'alone when the aircraft stands elsewhere',
    { isWithAircraft: true, assigned: { ...jet, parked_icao: 'CCCC' } },
    125,
    true,
    null,
  ],
  ['alone without an aircraft', { isWithAircraft: true, assigned: undefined }, 125, true, null],
  ['nothing that can be told from an unknown place', { from: null, balance: 0 }, 0, true, null],
])('travel costs %s', (_rule, part, cost, isAffordable, aircraft) => {
  expect(quoteTravel({ ...wish, ...part })).toMatchObject({ cost, isAffordable, aircraft, isHere: false });
});
