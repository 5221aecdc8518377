/** The weather and the time of day around the player and at his hub, as the screens draw them. */
import { createContext, useContext } from 'react';

export type SceneTime = 'day' | 'evening' | 'night';

/** The airport that a scene was made for. */
export interface SceneAirport {
  readonly icao: string | null;
  readonly type: string | null;
  readonly lat: number | null;
  readonly lon: number | null;
  readonly isoCountry: string | null;
  /** Of the longest runway first. */
  readonly runwaySurfaces: readonly string[];
}

export interface WeatherScene {
  /** Fresh or stale. */
  readonly rawMetar: string | null;
  readonly weather: 'none' | 'snow' | 'thunder' | 'rain' | 'fog' | 'cloudy' | 'partly' | 'clear';
  /** Names the background pictures. */
  readonly backgroundWeather: 'calm' | 'rain' | 'snow';
  readonly time: SceneTime;
  readonly isRaining: boolean;
}

export interface AirportScene extends WeatherScene {
  readonly airport: SceneAirport;
  readonly metarLoaded: boolean;
}

export interface WeatherScenes {
  /** Where the player is. */
  readonly current: AirportScene;
  readonly hub: AirportScene;
}

const emptyScene: AirportScene = {
  rawMetar: null,
  weather: 'none',
  backgroundWeather: 'calm',
  time: 'day',
  isRaining: false,
  airport: { icao: null, type: null, lat: null, lon: null, isoCountry: null, runwaySurfaces: [] },
  metarLoaded: false,
};

export const WeatherSceneContext = createContext<WeatherScenes>({ current: emptyScene, hub: emptyScene });

export const useWeatherScene = (): WeatherScenes => useContext(WeatherSceneContext);
