/** Finds the airports that sell used aircraft. */
import type { Database } from 'better-sqlite3';
import { getRegionCode, type RegionCode } from '../../../rules/market/regions.ts';
import { countriesWithoutSellers } from '../../../rules/market/usedAircraftSupply.ts';
import type { AirportType } from '../../../rules/records/airports.ts';

export interface SalesAirports {
  /** Returns the codes of all airports of this type that sell aircraft in the region. */
  of(region: RegionCode, type: AirportType): readonly string[];
  /** The codes of all airports in countries where no aircraft are sold. */
  readonly excluded: ReadonlySet<string>;
}

export const readSalesAirports = (airports: Database): SalesAirports => {
  const nowhere = JSON.stringify(countriesWithoutSellers);
  const excluded = airports
    .prepare<[string], string>('SELECT icao FROM airports WHERE iso_country IN (SELECT value FROM json_each(?))')
    .pluck();
  // Rows are read as arrays, because objects take noticeably longer for 30,000 airports.
  const sellers = airports
    .prepare<[string], [icao: string, type: AirportType, country: string, isoRegion: string, continent: string, lon: number]>(
      `SELECT icao, type, iso_country, iso_region, continent, lon FROM airports
       WHERE closed = 0 AND runway_rank = 1 AND iso_country NOT IN (SELECT value FROM json_each(?))`,
    )
    .raw();
  const codes = new Map<string, string[]>();
  for (const [icao, type, ...place] of sellers.all(nowhere)) {
    const shelf = `${getRegionCode(...place)} ${type}`;
    const known = codes.get(shelf);
    if (known) known.push(icao);
    else codes.set(shelf, [icao]);
  }
  return {
    of: (region, type) => codes.get(`${region} ${type}`) ?? [],
    excluded: new Set(excluded.all(nowhere)),
  };
};
