/** The hours and weathers in which a place is shown. */
import { light, mixed, type Rgb, scaled } from './colour.ts';

export const allTimes = ['day', 'evening', 'night'] as const;
export const allWeathers = ['calm', 'rain', 'snow'] as const;
type Time = (typeof allTimes)[number];
type Weather = (typeof allWeathers)[number];

/** Everything that gives light. Each light is traced once, and the results are mixed for every hour and weather. */
export const lightNames = ['zenith', 'horizon', 'afterglow', 'highSun', 'lowSun', 'lamps', 'screens'] as const;
export type LightName = (typeof lightNames)[number];

export interface Look {
  readonly time: Time;
  readonly weather: Weather;
  readonly ground: 'dry' | 'wet' | 'snowy';
  readonly lights: Readonly<Record<LightName, Rgb>>;
  /** The colour of distant things, and how many metres one can see. */
  readonly haze: Rgb;
  readonly sight: number;
  /** Whether clouds cover the whole sky. */
  readonly isClosed: boolean;
  readonly cloudLight: Rgb;
  readonly cloudShadow: Rgb;
  /** The average brightness that the finished picture gets, where 1 is white. */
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
    lamps: light('#fff0dc', 0.5),
    screens: light('#bcd6ff', 0.5),
    cloudLight: light('#fffaf2', 1.5),
    cloudShadow: light('#a9bbd6', 1.0),
    brightness: 0.2,
  },
  evening: {
    zenith: light('#4a5b98', 0.75),
    horizon: light('#dd8a8c', 0.7),
    afterglow: light('#ff9f4a', 1.15),
    highSun: none,
    lowSun: light('#ff9c52', 2.6),
    lamps: light('#ffe9cf', 0.8),
    screens: light('#a9c8ff', 0.45),
    cloudLight: light('#ff9c80', 0.95),
    cloudShadow: light('#6a5d8f', 0.6),
    brightness: 0.125,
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
    brightness: 0.055,
  },
};

/**
 * Returns the lights and colours for a time of day and a kind of weather. In rain and snow, clouds hide the sun, and everything
 * gets nearly the same soft colour.
 */
export const lookOf = (time: Time, weather: Weather): Look => {
  const hour = hours[time];
  const isClosed = weather !== 'calm';
  const grey = isClosed ? 0.85 : 0;
  const cloud = mixed(mixed(hour.cloudShadow, hour.zenith, 0.35), hour.horizon, weather === 'snow' ? 0.35 : 0.12);
  const covered = scaled(faded(cloud, 0.35), weather === 'snow' ? 1.05 : 0.8);
  const sun = isClosed ? 0 : 1;
  return {
    time,
    weather,
    ground: grounds[weather],
    lights: {
      zenith: mixed(hour.zenith, covered, grey),
      horizon: mixed(hour.horizon, scaled(covered, 1.15), grey),
      afterglow: scaled(hour.afterglow, isClosed ? 0.2 : 1),
      highSun: scaled(hour.highSun, sun),
      lowSun: scaled(hour.lowSun, sun),
      lamps: scaled(hour.lamps, time === 'night' ? 1 : isClosed ? 1.5 : 1),
      screens: hour.screens,
    },
    haze: mixed(hour.horizon, covered, grey),
    sight: { calm: 9000, rain: 1500, snow: 900 }[weather],
    isClosed,
    cloudLight: mixed(hour.cloudLight, scaled(covered, 1.25), grey),
    cloudShadow: mixed(hour.cloudShadow, scaled(covered, 0.6), grey),
    brightness: hour.brightness * { calm: 1, rain: 0.7, snow: 1 }[weather],
  };
};
const grounds = { calm: 'dry', rain: 'wet', snow: 'snowy' } as const;

/** Returns a less vivid version of the colour, by mixing it with a grey of the same brightness. */
const faded = (colour: Rgb, share: number): Rgb => {
  const grey = colour[0] * 0.25 + colour[1] * 0.6 + colour[2] * 0.15;
  return mixed(colour, [grey, grey, grey], share);
};

export const looks: readonly Look[] = allTimes.flatMap((time) => allWeathers.map((weather) => lookOf(time, weather)));
