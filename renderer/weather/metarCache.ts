/** The latest weather report of each airport, for the whole page. Screens read it at once and fetch beforehand. */
import { msfsAirportCode } from '../../rules/airports/airportCode.ts';
import type { FlightCategory } from '../../rules/records/mission.ts';
import type { ServerMs } from '../../rules/times.ts';
import { parseFlightCategory } from './metarReport.ts';

export interface CachedMetar {
  /** Begins with the station's code. */
  readonly raw: string;
  readonly flightCat: FlightCategory;
  /** In milliseconds since the epoch, as the caller told the time. */
  readonly fetchedAtMs: number;
  /** The airport whose report this is, when the own one has none, and its distance. */
  readonly nearestIcao?: string;
  readonly nearestDistNm?: number;
}

const HALF_HOUR_MS = 1_800_000;

/** By the stored airport code. */
const cache = new Map<string, CachedMetar>();
const unknownSet = new Set<string>();

/** Stations report at each full and half hour. */
const isStale = ({ fetchedAtMs }: CachedMetar, now: ServerMs): boolean => fetchedAtMs < now - (now % HALF_HOUR_MS);

/** An old report is better than none: it stays until the next one is there. */
export const getCachedMetar = (icao: string): CachedMetar | undefined => cache.get(icao);

export const getFreshCachedMetar = (icao: string, now: ServerMs): CachedMetar | undefined => {
  const metar = cache.get(icao);
  return metar && !isStale(metar, now) ? metar : undefined;
};

/** Whether it can lend its report. One that it borrowed itself would wander from airport to airport. */
export const hasFreshOwnMetar = (icao: string, now: ServerMs): boolean =>
  getFreshCachedMetar(icao, now)?.raw.startsWith(`${msfsAirportCode(icao)} `) ?? false;

/** No station reports from there or nearby. */
export const isUnknown = (icao: string): boolean => unknownSet.has(icao);

export const markUnknown = (icao: string): void => {
  unknownSet.add(icao);
};

/** The airport's own report. */
export const storeMetar = (icao: string, raw: string, now: ServerMs): CachedMetar => {
  const metar = { raw, flightCat: parseFlightCategory(raw), fetchedAtMs: now };
  cache.set(icao, metar);
  unknownSet.delete(icao);
  return metar;
};

/** A neighbour's report that was asked for in place of the own one: both have it. */
export const storeNearestMetar = (
  icao: string,
  nearest: { readonly icao: string; readonly distNm: number },
  raw: string,
  now: ServerMs,
): void => {
  const metar = storeMetar(nearest.icao, raw, now);
  cache.set(icao, { ...metar, nearestIcao: nearest.icao, nearestDistNm: Math.round(nearest.distNm) });
};

/** Lends an airport without a report the one of another. With `distNm`, screens say whose it is. */
export const setFallbackMetar = (missing: string, source: string, distNm?: number): void => {
  const metar = cache.get(source);
  const lender = distNm === undefined ? {} : { nearestIcao: source, nearestDistNm: Math.round(distNm) };
  if (metar) cache.set(missing, { ...metar, ...lender });
};
