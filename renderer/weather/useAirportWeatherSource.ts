/** Reads an airport and its latest weather report, which is fetched again every half hour. */
import { useEffect, useState } from 'react';
import type { ServerMs } from '../../rules/times.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { useAsyncResult } from '../widgets/useAsyncResult.ts';
import { fetchMetars, type MetarPlace } from './fetchMetars.ts';
import { getCachedMetar } from './metarCache.ts';
import { type AirportScene, type DepictedAirport, placeholderAirport } from './weatherScene.ts';

const HALF_HOUR_MS = 1_800_000;

/** Returns the airport's position, or undefined until its record is loaded. */
const getMetarFetchCoords = (icao: string | null, { icao: loaded, lat, lon }: DepictedAirport): MetarPlace | undefined =>
  icao && loaded === icao && lat !== null ? { icao, lat, lon: lon ?? 0 } : undefined;

const refreshAirportMetar = async (
  icao: string | null,
  airport: DepictedAirport,
  fetcher: typeof fetchMetars = fetchMetars,
): Promise<void> => {
  if (!icao) return;
  try {
    await fetcher([icao], getUtcNow(), false, getMetarFetchCoords(icao, airport));
  } catch {
    // If the weather can't be fetched, the last known report stays.
  }
};

const loadAirport = async (icao: string): Promise<DepictedAirport> => {
  const airport = await window.airportsAPI.getByIcao(icao);
  if (!airport) return { ...placeholderAirport, icao };
  const { type, lat, lon, iso_country: isoCountry, runways } = airport;
  return { icao, type, lat, lon, isoCountry, runwaySurfaces: runways.flatMap(({ surface }) => surface || []) };
};

export const useAirportWeatherSource = (
  icao: string | null,
  now: ServerMs,
): Pick<AirportScene, 'airport' | 'rawMetar' | 'metarLoaded'> => {
  const airport = useAsyncResult(
    async () => (icao ? loadAirport(icao) : placeholderAirport),
    [icao],
    placeholderAirport,
    `[weather] no airport ${icao}:`,
    'last',
  );
  // This is set to a new object after each request. So React renders again, and reads the new report from the weather cache.
  const [refreshed, setRefreshed] = useState<{ readonly icao: string | null }>({ icao: null });

  const halfHour = Math.floor(now / HALF_HOUR_MS);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `halfHour` only decides when the weather is loaded again
  useEffect(() => {
    let newest = true;
    void refreshAirportMetar(icao, airport).then(() => newest && setRefreshed({ icao }));
    return () => {
      newest = false;
    };
  }, [icao, airport, halfHour]);

  return {
    airport,
    rawMetar: (icao && getCachedMetar(icao)?.raw) || null,
    metarLoaded: icao !== null && refreshed.icao === icao,
  };
};
