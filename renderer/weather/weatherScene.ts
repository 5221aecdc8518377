/** The weather and the time of day at the player's airport and at the hub, as the screens draw them. */
import { createContext, useContext } from 'react';
import type { AirportType } from '../../rules/records/airports.ts';
import type { ServerMs } from '../../rules/times.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { removeStationCode } from './metarsAndFlightCategories.ts';

export type SceneTime = 'day' | 'evening' | 'night';

/** The airport that a scene was made for. */
export interface DepictedAirport {
  readonly icao: string | null;
  readonly type: AirportType | null;
  readonly lat: number | null;
  readonly lon: number | null;
  readonly isoCountry: string | null;
  /** The surfaces of the runways. The longest runway comes first. */
  readonly runwaySurfaces: readonly string[];
}

export interface WeatherScene {
  /** The latest report, even if it is old. */
  readonly rawMetar: string | null;
  readonly weather: 'none' | 'snow' | 'thunder' | 'rain' | 'fog' | 'cloudy' | 'partly' | 'clear';
  /** Part of the file names of the background pictures. */
  readonly backgroundWeather: 'calm' | 'rain' | 'snow';
  readonly time: SceneTime;
  readonly isRaining: boolean;
}

export interface AirportScene extends WeatherScene {
  readonly airport: DepictedAirport;
  readonly metarLoaded: boolean;
}

export interface WeatherAtPlayerAndHub {
  /** The scene at the player's airport. */
  readonly current: AirportScene;
  readonly hub: AirportScene;
}

/** Returns the time of day by the sun. The local hour is computed from the longitude. Without a longitude, UTC is used. */
export const resolveTime = (lon: number | null, now: ServerMs): SceneTime => {
  const hour = (((now / 3_600_000 + Math.round((lon ?? 0) / 15)) % 24) + 24) % 24;
  if (hour >= 6 && hour < 17) return 'day';
  return hour >= 17 && hour < 21 ? 'evening' : 'night';
};

type Sky = Pick<WeatherScene, 'weather' | 'backgroundWeather' | 'isRaining'>;

const snow: Sky = { weather: 'snow', backgroundWeather: 'snow', isRaining: false };
const thunder: Sky = { weather: 'thunder', backgroundWeather: 'rain', isRaining: true };
const rain: Sky = { weather: 'rain', backgroundWeather: 'rain', isRaining: true };
const calm = (weather: Sky['weather']): Sky => ({ weather, backgroundWeather: 'calm', isRaining: false });

/** The weather that each code in a report stands for. The first entry that matches counts. */
const skies: readonly (readonly [words: RegExp, sky: Sky])[] = [
  [/\b(?:SN|BLSN|TSSN|SNRA|RASN|SHSN|FZRA)\b/, snow],
  [/\b(?:(?:VC)?TS(?:RA|DZ|GR|GS)?|CB|TCU|(?:FEW|SCT|BKN|OVC)\d{3}CB)\b/, thunder],
  [/\b(?:VC)?(?:RA|DZ|SHRA|FZDZ|SG|GR|GS)\b/, rain],
  [/\b(?:FG|BR|FU|HZ|VA|FZFG|MIFG|BCFG|PRFG|VCFG)\b/, calm('fog')],
  [/\bCAVOK\b/, calm('clear')],
  [/\b(?:BKN|OVC)\d{3}\b/, calm('cloudy')],
  [/\bSCT\d{3}\b/, calm('partly')],
];

const readSky = (rawMetar: string | null): Sky => {
  if (rawMetar === null) return calm('none');
  const report = removeStationCode(rawMetar.toUpperCase());
  return skies.find(([words]) => words.test(report))?.[1] ?? calm('clear');
};

export const resolveWeatherScene = ({
  rawMetar,
  lon,
  now = getUtcNow(),
}: {
  readonly rawMetar: string | null;
  readonly lon: number | null;
  readonly now?: ServerMs;
}): WeatherScene => ({ rawMetar, ...readSky(rawMetar), time: resolveTime(lon, now) });

export const placeholderAirport: DepictedAirport = {
  icao: null,
  type: null,
  lat: null,
  lon: null,
  isoCountry: null,
  runwaySurfaces: [],
};

const emptyScene: AirportScene = {
  ...resolveWeatherScene({ rawMetar: null, lon: null }),
  airport: placeholderAirport,
  metarLoaded: false,
};

export const WeatherSceneContext = createContext<WeatherAtPlayerAndHub>({ current: emptyScene, hub: emptyScene });

export const useWeatherScene = (): WeatherAtPlayerAndHub => useContext(WeatherSceneContext);
