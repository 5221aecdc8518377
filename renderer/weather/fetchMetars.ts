/** Fetches weather reports into the cache. An airport without a station gets the report of the nearest one. */
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import type { Airport, AirportNameAndPosition } from '../../rules/records/airports.ts';
import type { ServerMs } from '../../rules/times.ts';
import {
  getFreshCachedMetar,
  hasFreshMetarFromOwnStation,
  isUnknown,
  markUnknown,
  setFallbackMetar,
  storeMetar,
  storeNearestMetar,
} from './metarCache.ts';
import { fetchNoaaStation, type MetarFetchStatus, requestMetars } from './metarService.ts';

export type MetarPlace = Pick<AirportNameAndPosition, 'icao' | 'lat' | 'lon'>;

const STATIONS_AT_ONCE = 4;
const NEAREST_DEGREES = 1.5;
const NEAREST_MAX_NM = 75;
/** An airport that is closer than this is the same one under another code. */
const NEAREST_MIN_NM = 0.1;
const NEAREST_COUNT = 30;

interface Neighbour {
  readonly icao: string;
  readonly distNm: number;
}

/** Returns the other airports with their distances, the nearest first. */
export const sortAirportsByDistance = (
  place: MetarPlace,
  airports: readonly Pick<Airport, 'icao' | 'lat' | 'lon'>[],
): Neighbour[] =>
  airports
    .filter(({ icao }) => icao !== place.icao)
    .map(({ icao, lat, lon }) => ({ icao, distNm: haversineNm(place.lat, place.lon, lat, lon) }))
    .sort((a, b) => a.distNm - b.distNm);

export const distinctCodes = (icaos: readonly string[]): string[] => [...new Set(icaos.filter(Boolean))];

const fetchStations = async (icaos: readonly string[], now: ServerMs): Promise<void> => {
  for (let i = 0; i < icaos.length; i += STATIONS_AT_ONCE) {
    await Promise.all(
      icaos.slice(i, i + STATIONS_AT_ONCE).map(async (icao) => {
        const raw = await fetchNoaaStation(icao, now);
        if (raw) storeMetar(icao, raw, now);
      }),
    );
  }
};

/**
 * Fetches a new report for each airport that has no fresh one. If no report exists for the airport at `place`, it gets the
 * nearest station's.
 */
export const fetchMetarsWithStatus = async (
  icaos: readonly string[],
  now: ServerMs,
  force = false,
  place?: MetarPlace,
): Promise<MetarFetchStatus> => {
  const wanted = distinctCodes(icaos).filter((icao) => force || !getFreshCachedMetar(icao, now));
  if (wanted.length === 0) return 'ok';

  const answer = await requestMetars(wanted);
  if (answer === 'rate-limited' || answer === 'unavailable') return answer;

  let missing: string[];
  if (answer === 'unreachable') {
    // If the second service fails as well, the reports that have come so far are kept.
    await fetchStations(wanted, now).catch((error) => console.warn('[weather]', error));
    missing = wanted.filter((icao) => !getFreshCachedMetar(icao, now));
  } else {
    missing = wanted.filter((icao) => {
      const raw = answer(icao);
      if (raw) storeMetar(icao, raw, now);
      return !raw;
    });
  }
  if (place && missing.includes(place.icao) && !isUnknown(place.icao)) return fetchNearestMetar(place, now);
  return answer === 'unreachable' && missing.length > 0 ? 'fallback' : 'ok';
};

/** Like `fetchMetarsWithStatus`, for callers that don't need to know whether it has worked. */
export const fetchMetars = async (...wanted: Parameters<typeof fetchMetarsWithStatus>): Promise<void> => {
  await fetchMetarsWithStatus(...wanted);
};

const findNeighbours = async (place: MetarPlace): Promise<Neighbour[]> => {
  const { lat, lon } = place;
  // Near the 180° meridian, all longitudes are searched, because neighbours can lie on both sides of it.
  const lonDegrees = Math.abs(lon) + NEAREST_DEGREES > 180 ? 360 : NEAREST_DEGREES;
  const airports = await window.airportsAPI.queryBounds({
    minLat: lat - NEAREST_DEGREES,
    maxLat: lat + NEAREST_DEGREES,
    minLon: lon - lonDegrees,
    maxLon: lon + lonDegrees,
    zoom: 8,
  });
  return sortAirportsByDistance(place, airports)
    .filter(({ distNm }) => distNm > NEAREST_MIN_NM && distNm <= NEAREST_MAX_NM)
    .slice(0, NEAREST_COUNT);
};

const fetchNearestMetar = async (place: MetarPlace, now: ServerMs): Promise<MetarFetchStatus> => {
  const neighbours = await findNeighbours(place).catch(() => null);
  if (!neighbours) return 'unavailable';

  const known = neighbours.find(({ icao }) => hasFreshMetarFromOwnStation(icao, now));
  if (known) {
    setFallbackMetar(place.icao, known.icao, known.distNm);
    return 'ok';
  }
  const answer = neighbours.length > 0 ? await requestMetars(neighbours.map(({ icao }) => icao)) : () => undefined;
  if (answer === 'rate-limited' || answer === 'unavailable') return answer;

  try {
    for (const neighbour of neighbours) {
      const raw = answer === 'unreachable' ? await fetchNoaaStation(neighbour.icao, now) : answer(neighbour.icao);
      if (raw) {
        storeNearestMetar(place.icao, neighbour, raw, now);
        return 'ok';
      }
    }
  } catch {
    // If the second service doesn't answer either, the weather can't be fetched.
    return 'unavailable';
  }
  if (answer === 'unreachable') return 'unavailable';
  markUnknown(place.icao);
  return 'ok';
};
