import { type ReactNode, useMemo } from 'react';
import type { ServerMs } from '../../rules/times.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useMinute } from '../time/useMinute.ts';
import { useAirportWeatherSource } from './useAirportWeatherSource.ts';
import { type AirportScene, resolveWeatherScene, WeatherSceneContext } from './weatherScene.ts';

const HALF_HOUR_MS = 1_800_000;

/** The same scene until something in it is another, so that no screen is drawn anew for the minute. */
const useAirportScene = (icao: string | null, now: ServerMs): AirportScene => {
  const { airport, rawMetar, metarLoaded } = useAirportWeatherSource(icao, now);
  // The light changes with a full hour.
  const light = (now - (now % HALF_HOUR_MS)) as ServerMs;
  return useMemo(
    () => ({ ...resolveWeatherScene({ rawMetar, lon: airport.lon, now: light }), airport, metarLoaded }),
    [rawMetar, airport, light, metarLoaded],
  );
};

/** Around all screens of the running game. */
export const WeatherSceneProvider = ({ children }: { readonly children: ReactNode }) => {
  // Rain is heard while nobody looks.
  const now = useMinute(true, HALF_HOUR_MS);
  const current = useAirportScene(
    usePlayerStore((player) => player.currentAirportIcao),
    now,
  );
  const hub = useAirportScene(
    usePlayerStore((player) => player.hubIcaos[0] ?? null),
    now,
  );
  const scenes = useMemo(() => ({ current, hub }), [current, hub]);
  return <WeatherSceneContext value={scenes}>{children}</WeatherSceneContext>;
};
