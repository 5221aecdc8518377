/** Loads the weather at both airports of the mission into the cache, from which `MetarCard` reads it. */
import { useCallback, useEffect, useRef, useState } from 'react';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { useShownMission } from '../flight/useShownMission.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { fetchMetars } from '../weather/fetchMetars.ts';

const REFRESH_MS = 300_000;
/** The shortest time for which the player sees that the weather is being refreshed. Otherwise they might not notice it. */
const SHORTEST_REFRESH_MS = 700;

type End = readonly [code: string, airport: AirportWithRunways | null];

const fetchEnds = async (ends: readonly End[], force: boolean): Promise<void> => {
  const now = getUtcNow();
  await Promise.all(
    ends.map(([icao, airport]) =>
      fetchMetars([icao], now, force, airport ? { icao, lat: airport.lat, lon: airport.lon } : undefined),
    ),
  );
};

export const useMissionWeather = () => {
  const { departure: from, arrival: to } = useShownMission();
  const departure = useUnsavedFlightState((flight) => flight.departure);
  const arrival = useUnsavedFlightState((flight) => flight.arrival);
  const isRunning = useMissionStore(({ activeMission }) => activeMission !== null);
  /** The route whose weather was loaded last, such as "RKPU-RKPC". */
  const [fetchedFor, setFetchedFor] = useState('');
  // The cache doesn't report changes, so this counter makes the cards render again after each load.
  const [, setRounds] = useState(0);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const isBusy = useRef(false);
  const route = `${from}-${to}`;

  useEffect(() => {
    if (!isRunning) return;
    let isCurrent = true;
    const load = async () => {
      await fetchEnds(
        [
          [from, departure],
          [to, arrival],
        ],
        false,
      );
      if (!isCurrent) return;
      setFetchedFor(`${from}-${to}`);
      setRounds((count) => count + 1);
    };
    void load();
    const timer = setInterval(load, REFRESH_MS);
    return () => {
      isCurrent = false;
      clearInterval(timer);
    };
  }, [from, to, departure, arrival, isRunning]);

  const refresh = useCallback(async () => {
    if (isBusy.current) return;
    isBusy.current = true;
    setIsRefreshing(true);
    const shown = new Promise((resolve) => setTimeout(resolve, SHORTEST_REFRESH_MS));
    await Promise.allSettled([
      shown,
      fetchEnds(
        [
          [from, departure],
          [to, arrival],
        ],
        true,
      ),
    ]);
    isBusy.current = false;
    setIsRefreshing(false);
  }, [from, to, departure, arrival]);

  return { isFetched: fetchedFor === route, isRefreshing, refresh };
};
