/**
 * Keeps the latest weather report of each airport for the whole page. `fetchMetars` fills this cache, so that screens can read it
 * without waiting.
 */
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { FlightCategory } from '../../rules/records/mission.ts';
import type { ServerMs } from '../../rules/times.ts';
import { parseFlightCategory } from './metarsAndFlightCategories.ts';

export interface CachedMetar {
  /** The text of the report, which begins with the station's code. */
  readonly raw: string;
  readonly flightCat: FlightCategory;
  /** When the report was fetched, in milliseconds since the epoch. */
  readonly fetchedAtMs: number;
  /** If the report was borrowed: the airport that it comes from, and the distance to it in nautical miles. */
  readonly nearestIcao?: string;
  readonly nearestDistNm?: number;
}

const HALF_HOUR_MS = 1_800_000;

/** The reports, by the airport code that the databases use. */
const cache = new Map<string, CachedMetar>();
const unknownSet = new Set<string>();

/** Whether stations have sent new reports since this one was fetched. They do so at each full and half hour. */
const isStale = ({ fetchedAtMs }: CachedMetar, now: ServerMs): boolean => fetchedAtMs < now - (now % HALF_HOUR_MS);

/** Returns the latest report, however old it is. An old report is better than none. */
export const getCachedMetar = (icao: string): CachedMetar | undefined => cache.get(icao);

export const getFreshCachedMetar = (icao: string, now: ServerMs): CachedMetar | undefined => {
  const metar = cache.get(icao);
  return metar && !isStale(metar, now) ? metar : undefined;
};

/** Whether the airport has a fresh report of its own. Only such a report can be lent to another airport. */
export const hasFreshMetarFromOwnStation = (icao: string, now: ServerMs): boolean =>
  getFreshCachedMetar(icao, now)?.raw.startsWith(`${msfsAirportCode(icao)} `) ?? false;

/** True when no report could be found for the airport or for its neighbours. */
export const isUnknown = (icao: string): boolean => unknownSet.has(icao);

export const markUnknown = (icao: string): void => {
  unknownSet.add(icao);
};

/** Stores an airport's own report. */
export const storeMetar = (icao: string, raw: string, now: ServerMs): CachedMetar => {
  const metar = { raw, flightCat: parseFlightCategory(raw), fetchedAtMs: now };
  cache.set(icao, metar);
  unknownSet.delete(icao);
  return metar;
};

/** Stores a neighbour's report twice: for the neighbour itself, and for the airport `icao`, which has no report of its own. */
export const storeNearestMetar = (
  icao: string,
  nearest: { readonly icao: string; readonly distNm: number },
  raw: string,
  now: ServerMs,
): void => {
  const metar = storeMetar(nearest.icao, raw, now);
  cache.set(icao, { ...metar, nearestIcao: nearest.icao, nearestDistNm: Math.round(nearest.distNm) });
};

/** Lends the report of `source` to an airport without one. With `distNm`, screens say where the report comes from. */
export const setFallbackMetar = (missing: string, source: string, distNm?: number): void => {
  const metar = cache.get(source);
  const lender = distNm === undefined ? {} : { nearestIcao: source, nearestDistNm: Math.round(distNm) };
  if (metar) cache.set(missing, { ...metar, ...lender });
};
