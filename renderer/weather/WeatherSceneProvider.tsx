import { type ReactNode, useMemo } from 'react';
import type { ServerMs } from '../../rules/times.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useCurrentMinute } from '../time/useCurrentMinute.ts';
import { useAirportWeatherSource } from './useAirportWeatherSource.ts';
import { type AirportScene, resolveWeatherScene, WeatherSceneContext } from './weatherScene.ts';

const HALF_HOUR_MS = 1_800_000;

/**
 * Returns the same object until the weather or the airport changes, or the next half hour begins. Otherwise the screens would be
 * drawn again every minute.
 */
const useAirportScene = (icao: string | null, now: ServerMs): AirportScene => {
  const { airport, rawMetar, metarLoaded } = useAirportWeatherSource(icao, now);
  // The half hour is exact enough, because the light changes only at full hours.
  const light = (now - (now % HALF_HOUR_MS)) as ServerMs;
  return useMemo(
    () => ({ ...resolveWeatherScene({ rawMetar, lon: airport.lon, now: light }), airport, metarLoaded }),
    [rawMetar, airport, light, metarLoaded],
  );
};

/** To be placed around all screens of the game. They read the weather with `useWeatherScene`. */
export const WeatherSceneProvider = ({ children }: { readonly children: ReactNode }) => {
  // The weather is updated even while the window is hidden, because the player can still hear the rain.
  const now = useCurrentMinute(true, HALF_HOUR_MS);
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
