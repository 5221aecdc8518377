import { type ReactNode, useEffect, useState } from 'react';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAirportWeatherSource } from './useAirportWeatherSource.ts';
import { type AirportScene, resolveWeatherScene, WeatherSceneContext } from './weatherScene.ts';

const MINUTE_MS = 60_000;

/** The time, at each whole minute of the machine's clock. */
const useMinuteClock = (): number => {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setTimeout(() => setNow(Date.now()), MINUTE_MS - (now % MINUTE_MS));
    return () => clearTimeout(timer);
  }, [now]);
  return now;
};

const useAirportScene = (icao: string | null, now: number): AirportScene => {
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
