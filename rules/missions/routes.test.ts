/*
 * Checks which pairs of airports may have missions: first by country, then by airport where two
 * countries are linked only through some airports, and last by a list of excluded airports.
 */
import { expect, test } from 'vitest';
import { buildIcaoSet, isMissionRouteAllowed, isRouteAllowed } from './routes.ts';

// Rules apply to pairs, not to single countries: CU is closed to US but open to CA. An empty
// country code blocks nothing, even towards IL.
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
])('missions from "%s" to "%s": %s', (from, to, allowed) => {
  expect(isRouteAllowed({ icao: 'AAAA', iso_country: from }, { icao: 'BBBB', iso_country: to })).toBe(allowed);
});

// Both ends must be chosen airports, so one unlisted end, RCSS or ZSQD, is enough to forbid the
// route.
test.each([
  ['RCTP', 'ZBAA', true],
  ['RCSS', 'ZBAA', false],
  ['RCTP', 'ZSQD', false],
])('across the strait only chosen airports have flights: %s and %s', (taiwan, mainland, allowed) => {
  const ends = [
    { icao: taiwan, iso_country: 'TW' },
    { icao: mainland, iso_country: 'CN' },
  ] as const;
  expect(isRouteAllowed(ends[0], ends[1])).toBe(allowed);
  expect(isRouteAllowed(ends[1], ends[0])).toBe(allowed);
});

test('an excluded airport has no missions in either direction, however its code is written', () => {
  const exclusions = buildIcaoSet(['rksi']);
  expect(isMissionRouteAllowed(exclusions, 'RKSI', 'RKPC')).toBe(false);
  expect(isMissionRouteAllowed(exclusions, 'RKPC', 'rksi')).toBe(false);
  expect(isMissionRouteAllowed(exclusions, 'RKPC', 'RKSS')).toBe(true);
});
