/*
 * Checks how `toAirportRows` chooses codes, names runway ends, fills in surfaces and ranks
 * runways. The tests pass it handmade records, so they open no database. They vary copies of one
 * airport and one runway, and compare just the fields in question.
 */
import { expect, test } from 'vitest';
import { toAirportRows } from './airports.ts';

/**
 * Derived from the function, because `airports.ts` doesn't export its source types.
 */
type Airports = Parameters<typeof toAirportRows>[0];
type Runways = Parameters<typeof toAirportRows>[1];

const airport: Airports[number] = {
  id: 1,
  icao: 'RKSI',
  faa: null,
  local: null,
  name: 'Incheon',
  type: 'large_airport',
  latitude: 37.5,
  longitude: 126.5,
  elevation_ft: 23,
  country_code: 'KR',
  state: 'KR-28',
  city: 'Seoul',
};
const runway: Runways[number] = { airport_id: 1, length_ft: 9000, width_ft: 150, surface: 'unknown', lighted: 0, ends: '07,25' };

// A code of three letters or with a hyphen is replaced, but "5A8" contains a digit and stays.
// "LF4561" is too long to replace a number.
test.each<[code: string | null, icao: string, faa: string | null, local: string | null]>([
  ['5A8', '5A8', 'K5A8', null],
  ['XUWL', 'RU-0016', null, 'XUWL'],
  ['WARD', 'ID-0277', 'WARD', 'DHX'],
  ['OERS', 'RSI', 'OERS', null],
  ['IBL', 'IBL', null, null],
  [null, 'FR-0742', null, 'LF4561'],
  [null, 'US-0001', 'RKSI', null],
])("an airport's code is %s if the source database has %s (`icao`), %s (`faa`) and %s (`local`)", (code, icao, faa, local) => {
  // The first airport already owns RKSI, so the last case finds its substitute taken and yields no
  // second row.
  const [, row] = toAirportRows([airport, { ...airport, id: 2, icao, faa, local }], []);
  expect(row?.icao ?? null).toBe(code);
});

// The lower end comes first. A missing end is computed from the other: 36 gives 18.
test.each<[lowEnd: string | null, highEnd: string | null, ends: string | null]>([
  ['09', '27', '9,27'],
  ['13R', '31L', '31L,13R'],
  ['18', '36', '36'],
  ['01C', '19C', '01C'],
  ['N', null, 'N'],
  [null, null, null],
])('the ends of a runway are stored as %s and %s if the source database names them %s', (le_ident, he_ident, ends) => {
  expect(toAirportRows([airport], [{ ...runway, ends }])).toMatchObject([{ le_ident, he_ident }]);
});

// An unknown surface becomes asphalt unless the runway is unlit and at a small airport.
test.each<[surface: string | null, type: string, runway: Partial<Runways[number]>]>([
  ['Asphalt', 'medium_airport', {}],
  ['Asphalt', 'small_airport', { lighted: 1 }],
  [null, 'small_airport', {}],
  ['Grass', 'medium_airport', { surface: 'grass' }],
])("a runway's surface is stored as %s (airport type: %s, facts from the source database: %o)", (surface, type, change) => {
  expect(toAirportRows([{ ...airport, type }], [{ ...runway, ...change }])).toMatchObject([{ surface }]);
});

test('each runway gets a database row, the longest first, and an airport without runways gets one row', () => {
  const rows = toAirportRows(
    [airport, { ...airport, id: 2, icao: 'RKXX', type: 'closed' }],
    [runway, { ...runway, length_ft: 8000 }],
  );
  // The lists must also have equal lengths, so an extra row would fail.
  expect(rows).toMatchObject([
    { icao: 'RKSI', continent: 'AS', closed: 0, runway_rank: 1, length_ft: 9000 },
    { icao: 'RKSI', runway_rank: 2, length_ft: 8000 },
    { icao: 'RKXX', closed: 1, runway_rank: 1, length_ft: null, lighted: null },
  ]);
});
