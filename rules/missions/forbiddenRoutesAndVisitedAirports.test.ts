/*
 * Checks the country rules and the airport exclusions separately, since `isRouteAllowed` never
 * looks at exclusions and `isMissionRouteAllowed` never looks at countries.
 */
import { expect, test } from 'vitest';
import { isMissionRouteAllowed, isRouteAllowed, toUppercaseAirportCodes } from './forbiddenRoutesAndVisitedAirports.ts';

// Both orders of US and CU are listed because different code refuses them: `isHardBlocked` covers
// US to CU, and the last line of `isRouteAllowed` covers CU to US. An empty country matches no
// rule, so it is allowed.
test.each([
  ['RU', 'RU', true],
  ['RU', 'JP', false],
  ['JP', 'RU', false],
  ['RU', 'CN', true],
  ['IR', 'IL', false],
  ['RS', 'XK', false],
  ['XK', 'AL', true],
  ['IN', 'PK', false],
  ['IN', 'LK', true],
  ['US', 'CU', false],
  ['US', 'CA', true],
  ['CU', 'US', false],
  ['CU', 'CA', true],
  ['', 'IL', true],
])('missions from the country "%s" to the country "%s" are allowed: %s', (from, to, allowed) => {
  // The airport codes matter only between TW and CN, so placeholders do here.
  expect(isRouteAllowed({ icao: 'AAAA', iso_country: from }, { icao: 'BBBB', iso_country: to })).toBe(allowed);
});

test.each([
  ['RCTP', 'ZBAA', true],
  ['RCSS', 'ZBAA', false],
  ['RCTP', 'ZSQD', false],
])(
  'missions between Taiwan and the mainland connect only certain airports (%s and %s, allowed: %s)',
  (taiwan, mainland, allowed) => {
    const ends = [
      { icao: taiwan, iso_country: 'TW' },
      { icao: mainland, iso_country: 'CN' },
    ] as const;
    // Each airport must be looked up in its own side's list, whichever end it is.
    expect(isRouteAllowed(ends[0], ends[1])).toBe(allowed);
    expect(isRouteAllowed(ends[1], ends[0])).toBe(allowed);
  },
);

test('no mission begins or ends at an excluded airport, even if its code is written in lower case', () => {
  const exclusions = toUppercaseAirportCodes(['rksi']);
  expect(isMissionRouteAllowed(exclusions, 'RKSI', 'RKPC')).toBe(false);
  expect(isMissionRouteAllowed(exclusions, 'RKPC', 'rksi')).toBe(false);
  expect(isMissionRouteAllowed(exclusions, 'RKPC', 'RKSS')).toBe(true);
});
