/** The hours and weathers in which a place is shown. */
import { light, mixed, type Rgb, scaled } from './colour.ts';

export const allTimes = ['day', 'evening', 'night'] as const;
export const allWeathers = ['calm', 'rain', 'snow'] as const;
export type Time = (typeof allTimes)[number];
export type Weather = (typeof allWeathers)[number];

/** What can shine. Each is traced once, and then mixed for every hour. */
export const lightNames = ['zenith', 'horizon', 'afterglow', 'highSun', 'lowSun', 'lamps', 'screens'] as const;
export type LightName = (typeof lightNames)[number];

export interface Look {
  readonly time: Time;
  readonly weather: Weather;
  readonly lights: Readonly<Record<LightName, Rgb>>;
  /** Of distant things. */
  readonly haze: Rgb;
  /** From a clear sky, 0, to a closed one, 1. */
  readonly clouds: number;
  readonly cloudLight: Rgb;
  readonly cloudShadow: Rgb;
  /** How bright the whole picture is to be, where 1 is a white sheet. */
  readonly brightness: number;
}

interface Hour {
  readonly zenith: Rgb;
  readonly horizon: Rgb;
  readonly afterglow: Rgb;
  readonly highSun: Rgb;
  readonly lowSun: Rgb;
  readonly lamps: Rgb;
  readonly screens: Rgb;
  readonly cloudLight: Rgb;
  readonly cloudShadow: Rgb;
  readonly brightness: number;
}

const none: Rgb = [0, 0, 0];
const hours: Readonly<Record<Time, Hour>> = {
  day: {
    zenith: light('#5f8fcf', 1.3),
    horizon: light('#d5e0ea', 1.2),
    afterglow: light('#fff0d8', 0.5),
    highSun: light('#ffedcf', 3.6),
    lowSun: none,
    lamps: light('#fff0dc', 0.25),
    screens: light('#bcd6ff', 0.5),
    cloudLight: light('#fffaf2', 1.5),
    cloudShadow: light('#a9bbd6', 1.0),
    brightness: 0.2,
  },
  evening: {
    zenith: light('#46568f', 0.62),
    horizon: light('#d78a92', 0.72),
    afterglow: light('#ffb15e', 1.7),
    highSun: none,
    lowSun: light('#ff9c52', 2.6),
    lamps: light('#ffe9cf', 0.8),
    screens: light('#a9c8ff', 0.45),
    cloudLight: light('#ffb58a', 1.1),
    cloudShadow: light('#6a5d8f', 0.6),
    brightness: 0.16,
  },
  night: {
    zenith: light('#1b2a5c', 0.11),
    horizon: light('#3c538f', 0.13),
    afterglow: light('#5f6aa8', 0.05),
    highSun: light('#8fb0ff', 0.09),
    lowSun: none,
    lamps: light('#ffe4c4', 1),
    screens: light('#9fc2ff', 0.45),
    cloudLight: light('#5a6ea8', 0.13),
    cloudShadow: light('#222d58', 0.08),
    brightness: 0.07,
  },
};

/** Clouds take the sun away and even out the colours of the sky. */
const lookOf = (time: Time, weather: Weather): Look => {
  const hour = hours[time];
  const grey = weather === 'calm' ? 0 : 0.8;
  const tone = mixed(hour.cloudShadow, hour.horizon, weather === 'snow' ? 0.6 : 0.35);
  const covered = scaled(tone, weather === 'snow' ? 1 : 0.8);
  const sun = weather === 'calm' ? 1 : 0;
  return {
    time,
    weather,
    lights: {
      zenith: mixed(hour.zenith, covered, grey),
      horizon: mixed(hour.horizon, scaled(covered, 1.1), grey),
      afterglow: scaled(hour.afterglow, weather === 'calm' ? 1 : 0.12),
      highSun: scaled(hour.highSun, sun),
      lowSun: scaled(hour.lowSun, sun),
      lamps: scaled(hour.lamps, weather === 'calm' || time === 'night' ? 1 : 1.6),
      screens: hour.screens,
    },
    haze: mixed(hour.horizon, covered, grey),
    clouds: weather === 'calm' ? 0.45 : 1,
    cloudLight: mixed(hour.cloudLight, covered, grey),
    cloudShadow: mixed(hour.cloudShadow, covered, grey * 0.7),
    brightness: hour.brightness * (weather === 'rain' ? 0.85 : 1),
  };
};

export const looks: readonly Look[] = allTimes.flatMap((time) => allWeathers.map((weather) => lookOf(time, weather)));
