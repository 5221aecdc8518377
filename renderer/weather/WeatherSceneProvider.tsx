import { type ReactNode, useEffect, useState } from 'react';
import type { ServerMs } from '../../rules/times.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { useAirportWeatherSource } from './useAirportWeatherSource.ts';
import { type AirportScene, resolveWeatherScene, WeatherSceneContext } from './weatherScene.ts';

const MINUTE_MS = 60_000;

/** The time, at each whole minute. */
const useMinuteClock = (): ServerMs => {
  const [now, setNow] = useState(getUtcNow);
  useEffect(() => {
    const timer = setTimeout(() => setNow(getUtcNow()), MINUTE_MS - (now % MINUTE_MS));
    return () => clearTimeout(timer);
  }, [now]);
  return now;
};

const useAirportScene = (icao: string | null, now: ServerMs): AirportScene => {
  const { airport, rawMetar, metarLoaded } = useAirportWeatherSource(icao, now);
  return { ...resolveWeatherScene({ rawMetar, lon: airport.lon, now }), airport, metarLoaded };
};

/** Around all screens of the running game. */
export const WeatherSceneProvider = ({ children }: { readonly children: ReactNode }) => {
  const now = useMinuteClock();
  const current = useAirportScene(
    usePlayerStore((player) => player.currentAirportIcao),
    now,
  );
  const hub = useAirportScene(
    usePlayerStore((player) => player.hubIcaos[0] ?? null),
    now,
  );
  return <WeatherSceneContext value={{ current, hub }}>{children}</WeatherSceneContext>;
};
