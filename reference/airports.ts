/** The airports of the world: on a map, by code, near a place and along a route. */
import type { Database } from 'better-sqlite3';
import { haversineNm } from '../rules/flight/greatCircle.ts';
import type { Airport, AirportPlace, AirportType, AirportWithRunways, Runway } from '../rules/records/airports.ts';
import { storedAirportCode } from '../rules/staff/airportCode.ts';
import { decodeSqlText } from './decodeSqlText.ts';

export interface AirportBounds {
  readonly minLat: number;
  readonly maxLat: number;
  readonly minLon: number;
  readonly maxLon: number;
  readonly zoom: number;
}

export type AirportInBounds = Pick<
  Airport,
  'icao' | 'name' | 'type' | 'lat' | 'lon' | 'municipality' | 'iso_country' | 'continent'
>;

export interface AirportQueries {
  /** The wider the view, the fewer kinds of airport. */
  queryBounds(bounds: AirportBounds): AirportInBounds[];
  getByIcaos(icaos: readonly string[]): AirportPlace[];
  /** Takes the simulator's code too. */
  getByIcao(icao: string): AirportWithRunways | null;
  getRunway(icao: string, ident: string): Pick<Runway, 'length_ft' | 'surface'> | null;
  /** Of equally near ones, the first by code. */
  findNearestOfType(type: string, lat: number, lon: number): (AirportPlace & { readonly distNm: number }) | null;
}

const typesByZoom: readonly [zoom: number, types: readonly AirportType[]][] = [
  [8, ['large_airport', 'medium_airport', 'small_airport']],
  [7, ['large_airport', 'medium_airport']],
  [5, ['large_airport']],
];

const NEAREST_SELLER_EPSILON_NM = 1e-9;

export const createAirportQueries = (db: Database): AirportQueries => {
  const inBounds = db.prepare<[Omit<AirportBounds, 'zoom'> & { types: string }], AirportInBounds>(`
    SELECT icao, name, type, lat, lon, municipality, iso_country, continent FROM airports
    WHERE closed = 0 AND runway_rank = 1 AND lat BETWEEN @minLat AND @maxLat AND lon BETWEEN @minLon AND @maxLon
      AND type IN (SELECT value FROM json_each(@types))
    ORDER BY type`);
  const byIcaos = db.prepare<[string], AirportPlace>(`
    SELECT icao, name, lat, lon FROM airports
    WHERE closed = 0 AND runway_rank = 1 AND icao IN (SELECT value FROM json_each(?))`);
  const byIcao = db.prepare<[string], Airport & Runway>(`
    SELECT * FROM airports WHERE closed = 0 AND icao = ? ORDER BY length_ft DESC`);
  const ofType = db.prepare<[string], AirportPlace>(`
    SELECT icao, name, lat, lon FROM airports
    WHERE closed = 0 AND runway_rank = 1 AND type = ? AND iso_country NOT IN ('AQ', 'EH') ORDER BY icao`);

  const getByIcao = (icao: string): AirportWithRunways | null => {
    const rows = byIcao.all(storedAirportCode(icao));
    const airport = rows[0];
    if (!airport) return null;
    return {
      icao: airport.icao,
      name: decodeSqlText(airport.name),
      type: airport.type,
      lat: airport.lat,
      lon: airport.lon,
      elevation_ft: airport.elevation_ft,
      municipality: decodeSqlText(airport.municipality),
      iso_country: airport.iso_country,
      iso_region: airport.iso_region,
      continent: airport.continent,
      // An airport without a known runway has one row all the same.
      runways: rows
        .filter((row) => row.length_ft !== null)
        .map(({ le_ident, he_ident, length_ft, width_ft, surface, lighted }) => ({
          le_ident,
          he_ident,
          length_ft,
          width_ft,
          surface,
          lighted,
        })),
    };
  };

  return {
    getByIcao,
    queryBounds: ({ zoom, ...box }) => {
      const types = typesByZoom.find(([from]) => zoom >= from)?.[1];
      return types ? inBounds.all({ ...box, types: JSON.stringify(types) }) : [];
    },
    getByIcaos: (icaos) => (icaos.length === 0 ? [] : byIcaos.all(JSON.stringify(icaos.map(storedAirportCode)))),
    getRunway: (icao, ident) => {
      const runway = getByIcao(icao)?.runways.find(({ le_ident, he_ident }) => le_ident === ident || he_ident === ident);
      return runway ? { length_ft: runway.length_ft, surface: runway.surface } : null;
    },
    findNearestOfType: (type, lat, lon) => {
      let nearest: (AirportPlace & { distNm: number }) | null = null;
      for (const place of ofType.iterate(type)) {
        const distNm = haversineNm(lat, lon, place.lat, place.lon);
        if (!nearest || distNm < nearest.distNm - NEAREST_SELLER_EPSILON_NM) nearest = { ...place, distNm };
      }
      return nearest;
    },
  };
};
