/**
 * Fetches the weather for a whole board of missions in two requests: one for the missions' airports, and one for airports near
 * those that have no report.
 */
import { getMissionCandidateBounds } from '../../rules/missions/missionDistanceAndSearchArea.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import type { ServerMs } from '../../rules/times.ts';
import { distinctCodes, fetchMetarsWithStatus, sortAirportsByDistance } from './fetchMetars.ts';
import { getFreshCachedMetar, hasFreshMetarFromOwnStation, markUnknown, setFallbackMetar } from './metarCache.ts';
import type { MetarFetchStatus } from './metarService.ts';

const METAR_NEARBY_PER_AIRPORT = 30;
const METAR_NEARBY_BATCH_LIMIT = 200;
const NEARBY_NM = 50;

/** Returns the neighbours of an airport, the nearest first. */
const findNearby = async (icao: string, { lat, lon }: Position): Promise<string[]> => {
  const airports = await window.airportsAPI.queryBounds({ ...getMissionCandidateBounds(lat, lon, NEARBY_NM), zoom: 10 });
  const neighbours = sortAirportsByDistance({ icao, lat, lon }, airports);
  return neighbours.filter(({ distNm }) => distNm <= NEARBY_NM).map((neighbour) => neighbour.icao);
};

/** Takes the nearest neighbour of every airport, then the second nearest of every airport, and so on until the batch is full. */
const planBatch = (candidates: readonly (readonly string[])[]): Set<string> => {
  const batch = new Set<string>();
  for (let rank = 0; rank < METAR_NEARBY_PER_AIRPORT; rank += 1) {
    for (const icaos of candidates) {
      if (batch.size === METAR_NEARBY_BATCH_LIMIT) return batch;
      const icao = icaos[rank];
      if (icao) batch.add(icao);
    }
  }
  return batch;
};

/**
 * Fetches reports for all these airports. An airport whose position is missing in `airports` can't borrow a neighbour's report.
 */
export const fetchBoardMetars = async (
  icaos: readonly string[],
  airports: Readonly<Record<string, Position | undefined>>,
  now: ServerMs,
  force = false,
): Promise<MetarFetchStatus> => {
  const wanted = distinctCodes(icaos);
  const status = await fetchMetarsWithStatus(wanted, now, force);
  if (status !== 'ok' && status !== 'fallback') return status;

  const borrow = (icao: string, nearby: readonly string[]): boolean => {
    const source = nearby.find((neighbour) => hasFreshMetarFromOwnStation(neighbour, now));
    if (source) setFallbackMetar(icao, source);
    return source !== undefined;
  };

  const candidates = new Map<string, readonly string[]>();
  for (const icao of wanted) {
    const place = airports[icao];
    if (!place || getFreshCachedMetar(icao, now)) continue;
    const nearby = await findNearby(icao, place).catch(() => null);
    if (!nearby) return 'unavailable';
    if (!borrow(icao, nearby)) candidates.set(icao, nearby.slice(0, METAR_NEARBY_PER_AIRPORT));
  }

  const batch = planBatch([...candidates.values()]);
  const nearbyStatus = await fetchMetarsWithStatus([...batch], now);
  if (nearbyStatus !== 'ok') return nearbyStatus;

  for (const [icao, nearby] of candidates) {
    if (!borrow(icao, nearby) && nearby.every((neighbour) => batch.has(neighbour))) markUnknown(icao);
  }
  return 'ok';
};
