import Sqlite from 'better-sqlite3';
import { expect, test } from 'vitest';
import { createAirportQueries } from './airports.ts';

type Line = readonly [icao: string, type: string, lat: number, lon: number, country?: string, closed?: 0 | 1];

// All airports but the last lie near the equator, where a degree of longitude is 60 nautical miles, like a degree of latitude.
const world: readonly Line[] = [
  ['LAAA', 'large_airport', 0, -170],
  ['MAAA', 'medium_airport', 0, -168],
  ['MAAB', 'medium_airport', 0, -172],
  ['SAAA', 'small_airport', 1, -170],
  ['SAAB', 'small_airport', 0.1, -170, 'US', 1],
  ['SAAC', 'small_airport', 0.2, -170, 'AQ'],
  ['UTSS', 'medium_airport', 40, 67],
];

const createAirports = (lines = world) => {
  const db = new Sqlite(':memory:');
  db.exec(`CREATE TABLE airports (icao, type, lat, lon, iso_country, closed, name, municipality, iso_region DEFAULT '',
    continent DEFAULT 'OC', elevation_ft, runway_rank, le_ident, he_ident, length_ft, width_ft, surface, lighted)`);
  const insert = db.prepare(`
    INSERT INTO airports (icao, type, lat, lon, iso_country, closed, name, runway_rank) VALUES (?, ?, ?, ?, ?, ?, ?, 1)`);
  for (const [icao, type, lat, lon, country = 'US', closed = 0] of lines) {
    insert.run(icao, type, lat, lon, country, closed, Buffer.from(`Ürgüp ${icao}`));
  }
  return { db, ...createAirportQueries(db) };
};

const codes = (rows: readonly { readonly icao: string }[] | null) => rows?.map(({ icao }) => icao).join(' ');

test.each([
  [4.9, ''],
  [5, 'LAAA'],
  [7.5, 'LAAA MAAA'],
  [8, 'LAAA MAAA SAAA SAAC'],
])('at zoom %d the map shows the airports %j', (zoom, shown) => {
  const inView = createAirports().queryBounds({ minLat: -1, maxLat: 1, minLon: -171, maxLon: -168, zoom });
  expect(codes(inView)).toBe(shown);
});

test("an airport is found by its own code and by the simulator's code for it", () => {
  const { db, getByIcao, getRunway, getByIcaos } = createAirports();
  expect(getByIcao('UZSS')).toMatchObject({ icao: 'UTSS', name: 'Ürgüp UTSS', municipality: '', runways: [] });
  db.exec(`
    UPDATE airports SET le_ident = '09', he_ident = '27', length_ft = 5000, surface = 'Asphalt' WHERE icao = 'UTSS';
    INSERT INTO airports (icao, closed, runway_rank, le_ident, he_ident, length_ft, surface)
    VALUES ('UTSS', 0, 2, '04', '22', 9000, 'Concrete'), ('UTSS', 1, 3, '09', '27', 9999, 'Grass')`);
  expect(getByIcao('UZSS')?.runways.map(({ length_ft }) => length_ft)).toEqual([9000, 5000]);
  expect(getRunway('UZSS', '27')).toEqual({ length_ft: 5000, surface: 'Asphalt' });
  expect(getRunway('UTSS', '36')).toBeNull();
  expect(codes(getByIcaos(['UZSS', 'SAAB', 'NONE', 'LAAA']))).toBe('LAAA UTSS');
  expect(getByIcaos([])).toEqual([]);
  expect(getByIcao('SAAB')).toBeNull();
});

test.each([
  ['the only one, however far away', 'large_airport', 60, 100, 'LAAA'],
  ['the alphabetically first of two that are equally near', 'medium_airport', 0, -170, 'MAAA'],
  ['neither a closed one nor one in Antarctica', 'small_airport', 0, -170, 'SAAA'],
  ['nothing if there is none of that type', 'heliport', 0, -170, undefined],
])('the search finds the nearest open airport of the requested type: it finds %s', (_, type, lat, lon, icao) => {
  expect(createAirports().findNearestOfType(type, lat, lon)?.icao).toBe(icao);
});

test('the search for the nearest airport prefers a near airport in the north to a distant one in the east', () => {
  const lines: Line[] = [
    ['EAST', 'small_airport', 0, 50],
    ['NORT', 'small_airport', 10, 0],
  ];
  expect(createAirports(lines).findNearestOfType('small_airport', 0, 0)?.icao).toBe('NORT');
});

// Airports along the equator, one per degree of longitude, with another one between the first two, and two farther north.
const equator: readonly Line[] = [
  ...Array.from({ length: 80 }, (_, lon): Line => [`M${lon + 10}`, 'medium_airport', 0, lon]),
  ['HALF', 'medium_airport', 0, 0.5],
  ['NOR4', 'medium_airport', 4, 0],
  ['NOR8', 'medium_airport', 8, 0],
];

test.each([
  ['in one flight if the range allows it', 'M10', 'M13', 300, 'M10 M13'],
  ['with the longest possible flights', 'M10', 'M16', 300, 'M10 M14 M16'],
  ['to the north, too', 'M10', 'NOR8', 300, 'M10 NOR4 NOR8'],
  ['only with flights of at least 50 nautical miles', 'M10', 'M11', 60, undefined],
  ['only if other airports are in reach', 'M10', 'M16', 60, undefined],
  ['only from a known airport', 'NONE', 'M16', 300, undefined],
])(
  "a route between two airports consists of flights within the aircraft's range (rule: %s)",
  (_, fromIcao, toIcao, rangeNm, route) => {
    expect(codes(createAirports(equator).findRoute({ fromIcao, toIcao, rangeNm }))).toBe(route);
  },
);

test("a route ends after 30 flights, even if it hasn't reached its destination", () => {
  const route = createAirports(equator).findRoute({ fromIcao: 'M10', toIcao: 'M89', rangeNm: 80 });
  expect(route).toHaveLength(31);
  expect(route?.at(-1)).toMatchObject({ icao: 'M40', distFromPrev: 60 });
});

test.each([
  ['large and medium ones of the whole world', {}, 'LAAA MAAA MAAB UTSS'],
  ['never the excluded one', { excludeIcao: 'LAAA' }, 'MAAA MAAB UTSS'],
  ['only those within the greatest distance', { maxNm: 121, centerLat: 0, centerLon: -170 }, 'LAAA MAAA MAAB'],
  ['only those beyond the smallest distance', { minNm: 119, centerLat: 0, centerLon: -170 }, 'MAAA MAAB UTSS'],
  ['only those within the greatest distance, even far from the equator', { maxNm: 50, centerLat: 40, centerLon: 66 }, 'UTSS'],
  ['of other types if these are asked for', { types: ['small_airport' as const] }, 'SAAA SAAC'],
])('airports are chosen at random from those that match the request: the chosen ones are %s', (_, wish, drawn) => {
  const { getRandomWorldwide } = createAirports();
  expect(codes(getRandomWorldwide({ count: 99, ...wish }).sort((a, b) => (a.icao < b.icao ? -1 : 1)))).toBe(drawn);
  expect(getRandomWorldwide({ count: 1, ...wish })).toHaveLength(1);
});
