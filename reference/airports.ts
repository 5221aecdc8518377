/** Finds airports on the map, by code, near a position, along a route or at random. */
import type { Database } from 'better-sqlite3';
import { storedAirportCode } from '../rules/airports/airportCodesInSaveAndSimulator.ts';
import { haversineNm } from '../rules/flight/greatCircle.ts';
import type { Airport, AirportNameAndPosition, AirportType, AirportWithRunways, Runway } from '../rules/records/airports.ts';
import { decodeSqlText } from './databaseTextDecoding.ts';
import { createStopoverRouteFinder } from './stopoverRouteFinder.ts';

/** The part of the map to search, in degrees, and the map's zoom. */
interface Bounds {
  readonly minLat: number;
  readonly maxLat: number;
  readonly minLon: number;
  readonly maxLon: number;
  readonly zoom: number;
}

/** The conditions for airports that are chosen at random. The distances describe a rectangle around the centre, not a circle. */
interface RandomWish {
  readonly count: number;
  readonly excludeIcao?: string | null;
  readonly centerLat?: number | null;
  readonly centerLon?: number | null;
  readonly minNm?: number | null;
  readonly maxNm?: number | null;
  readonly types?: readonly AirportType[] | null;
}

export type AirportQueries = ReturnType<typeof createAirportQueries>;

const largeAirports = ['large_airport'] as const;
const largerAirports = [...largeAirports, 'medium_airport'] as const;
const allAirports = [...largerAirports, 'small_airport'] as const;

const NEAREST_SELLER_EPSILON_NM = 1e-9;

export const createAirportQueries = (db: Database) => {
  const byIcaos = db.prepare<[codes: string], AirportNameAndPosition>(`
    SELECT icao, name, lat, lon FROM airports
    WHERE closed = 0 AND runway_rank = 1 AND icao IN (SELECT value FROM json_each(?))`);

  const byIcao = db.prepare<[icao: string], Airport>(`
    SELECT icao, name, type, lat, lon, elevation_ft, municipality, iso_country, iso_region, continent FROM airports
    WHERE closed = 0 AND icao = ? LIMIT 1`);

  // An airport without a known runway also has a row, but its `length_ft` is null.
  const runwaysOf = db.prepare<[icao: string], Runway>(`
    SELECT le_ident, he_ident, length_ft, width_ft, surface, lighted FROM airports
    WHERE closed = 0 AND icao = ? AND length_ft IS NOT NULL ORDER BY length_ft DESC`);

  const ofType = db.prepare<[type: string, minLat: number, maxLat: number], AirportNameAndPosition>(`
    SELECT icao, name, lat, lon FROM airports
    WHERE closed = 0 AND runway_rank = 1 AND type = ? AND lat BETWEEN ? AND ? AND iso_country NOT IN ('AQ', 'EH')
    ORDER BY icao`);

  const atRandom = db.prepare<[Record<string, unknown>], Omit<Airport, 'municipality' | 'iso_region' | 'elevation_ft'>>(`
    SELECT icao, name, type, lat, lon, iso_country, continent FROM airports
    WHERE closed = 0 AND type IN (SELECT value FROM json_each(@types)) AND icao IS NOT @excludeIcao
      AND (@maxLat IS NULL OR (abs(lat - @lat) <= @maxLat AND abs(lon - @lon) <= @maxLon))
      AND (@minLat IS NULL OR abs(lat - @lat) > @minLat OR abs(lon - @lon) > @minLon)
    ORDER BY random() LIMIT @count`);

  return {
    /**
     * Returns the airports in a part of the map. The farther the map is zoomed out, the larger an airport must be to be included.
     */
    queryBounds: createBoundsQuery(db),
    findRoute: createStopoverRouteFinder(db),

    /** Finds the airport by its own code, or by the code that the simulator uses for it. */
    getByIcao: (icao: string): AirportWithRunways | null => {
      const airport = byIcao.get(storedAirportCode(icao));
      if (!airport) return null;
      return { ...withTexts(airport), municipality: decodeSqlText(airport.municipality), runways: runwaysOf.all(airport.icao) };
    },

    getByIcaos: (icaos: readonly string[]): AirportNameAndPosition[] =>
      icaos.length === 0 ? [] : byIcaos.all(JSON.stringify(icaos.map(storedAirportCode))).map(withTexts),

    getRunway: (icao: string, ident: string): Pick<Runway, 'length_ft' | 'surface'> | null => {
      const runways = runwaysOf.all(storedAirportCode(icao));
      const runway = runways.find(({ le_ident, he_ident }) => le_ident === ident || he_ident === ident);
      return runway ? { length_ft: runway.length_ft, surface: runway.surface } : null;
    },

    /** If several airports are equally near, returns the first in the order of their codes. */
    findNearestOfType: (type: string, lat: number, lon: number): (AirportNameAndPosition & { distNm: number }) | null => {
      let nearest: (AirportNameAndPosition & { distNm: number }) | null = null;
      // The search begins with a narrow band of latitudes. An airport that is nearer than the band's edge is the nearest of all,
      // so no wider band has to be searched.
      for (const band of [3, 20, 180]) {
        nearest = null;
        for (const place of ofType.all(type, lat - band, lat + band)) {
          const distNm = haversineNm(lat, lon, place.lat, place.lon);
          if (!nearest || distNm < nearest.distNm - NEAREST_SELLER_EPSILON_NM) nearest = { ...place, distNm };
        }
        if (nearest && nearest.distNm < band * 60) break;
      }
      return nearest && withTexts(nearest);
    },

    /** Returns airports that are chosen at random. An airport with several runways is chosen more often, and can appear twice. */
    getRandomWorldwide: ({ count, excludeIcao, centerLat, centerLon, minNm, maxNm, types }: RandomWish) => {
      const hasCenter = centerLat != null && centerLon != null;
      const degrees = (nm: number | null | undefined) => (hasCenter && nm != null ? nm / 60 : null);
      const [minLat, maxLat] = [degrees(minNm), degrees(maxNm)];
      const narrowing = Math.cos(((centerLat ?? 0) * Math.PI) / 180);
      const box = { minLat, maxLat, minLon: minLat && minLat / narrowing, maxLon: maxLat && maxLat / narrowing };
      return atRandom
        .all({
          ...box,
          count,
          excludeIcao: excludeIcao || null,
          lat: centerLat ?? null,
          lon: centerLon ?? null,
          types: JSON.stringify(types?.length ? types : largerAirports),
        })
        .map(withTexts);
    },
  };
};

/** This query runs at each move of the map, so it must be fast: its index holds all columns, and `raw` returns rows as lists. */
const createBoundsQuery = (db: Database) => {
  type Row = [string, unknown, AirportType, number, number, unknown, string, string];
  const prepare = (types: readonly AirportType[]) =>
    db
      .prepare<[Omit<Bounds, 'zoom'>], Row>(
        `SELECT icao, name, type, lat, lon, municipality, iso_country, continent FROM airports
         WHERE closed = 0 AND runway_rank = 1 AND type IN (${types.map((type) => `'${type}'`)})
           AND lat BETWEEN @minLat AND @maxLat AND lon BETWEEN @minLon AND @maxLon
         ORDER BY type`,
      )
      .raw();
  const queries = [
    { fromZoom: 8, query: prepare(allAirports) },
    { fromZoom: 7, query: prepare(largerAirports) },
    { fromZoom: 5, query: prepare(largeAirports) },
  ];
  return ({ zoom, ...box }: Bounds) => {
    const rows = queries.find(({ fromZoom }) => zoom >= fromZoom)?.query.all(box) ?? [];
    return rows.map(([icao, name, type, lat, lon, municipality, iso_country, continent]) => ({
      icao,
      name: decodeSqlText(name),
      type,
      lat,
      lon,
      municipality: decodeSqlText(municipality),
      iso_country,
      continent,
    }));
  };
};

const withTexts = <Row extends { readonly name: string }>(row: Row): Row => ({ ...row, name: decodeSqlText(row.name) });
