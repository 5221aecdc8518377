/** The hours and weathers in which a place is shown. */
import { lightFromHex, mixRgb, type Rgb, scaleRgb } from './colour.ts';

export const timesOfDay = ['day', 'evening', 'night'] as const;
export const allWeathers = ['calm', 'rain', 'snow'] as const;
type Time = (typeof timesOfDay)[number];
type Weather = (typeof allWeathers)[number];

/** Everything that gives light. Each light is traced once, and the results are mixed for every hour and weather. */
export const lightSourceNames = ['zenith', 'horizon', 'afterglow', 'highSun', 'lowSun', 'lamps', 'screens'] as const;
export type LightSourceName = (typeof lightSourceNames)[number];

export interface SceneLook {
  readonly time: Time;
  readonly weather: Weather;
  readonly ground: 'dry' | 'wet' | 'snowy';
  readonly lights: Readonly<Record<LightSourceName, Rgb>>;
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
    zenith: lightFromHex('#5f8fcf', 1.3),
    horizon: lightFromHex('#d5e0ea', 1.2),
    afterglow: lightFromHex('#fff0d8', 0.5),
    highSun: lightFromHex('#ffedcf', 3.6),
    lowSun: none,
    lamps: lightFromHex('#fff0dc', 0.5),
    screens: lightFromHex('#bcd6ff', 0.5),
    cloudLight: lightFromHex('#fffaf2', 1.5),
    cloudShadow: lightFromHex('#a9bbd6', 1.0),
    brightness: 0.2,
  },
  evening: {
    zenith: lightFromHex('#4a5b98', 0.75),
    horizon: lightFromHex('#dd8a8c', 0.7),
    afterglow: lightFromHex('#ff9f4a', 1.15),
    highSun: none,
    lowSun: lightFromHex('#ff9c52', 2.6),
    lamps: lightFromHex('#ffe9cf', 0.8),
    screens: lightFromHex('#a9c8ff', 0.45),
    cloudLight: lightFromHex('#ff9c80', 0.95),
    cloudShadow: lightFromHex('#6a5d8f', 0.6),
    brightness: 0.125,
  },
  night: {
    zenith: lightFromHex('#1b2a5c', 0.11),
    horizon: lightFromHex('#3c538f', 0.13),
    afterglow: lightFromHex('#5f6aa8', 0.05),
    highSun: lightFromHex('#8fb0ff', 0.09),
    lowSun: none,
    lamps: lightFromHex('#ffe4c4', 1),
    screens: lightFromHex('#9fc2ff', 0.45),
    cloudLight: lightFromHex('#5a6ea8', 0.13),
    cloudShadow: lightFromHex('#222d58', 0.08),
    brightness: 0.055,
  },
};

/**
 * Returns the lights and colours for a time of day and a kind of weather. In rain and snow, clouds hide the sun, and everything
 * gets nearly the same soft colour.
 */
export const createSceneLook = (time: Time, weather: Weather): SceneLook => {
  const hour = hours[time];
  const isClosed = weather !== 'calm';
  const grey = isClosed ? 0.85 : 0;
  const cloud = mixRgb(mixRgb(hour.cloudShadow, hour.zenith, 0.35), hour.horizon, weather === 'snow' ? 0.35 : 0.12);
  const covered = scaleRgb(faded(cloud, 0.35), weather === 'snow' ? 1.05 : 0.8);
  const sun = isClosed ? 0 : 1;
  return {
    time,
    weather,
    ground: grounds[weather],
    lights: {
      zenith: mixRgb(hour.zenith, covered, grey),
      horizon: mixRgb(hour.horizon, scaleRgb(covered, 1.15), grey),
      afterglow: scaleRgb(hour.afterglow, isClosed ? 0.2 : 1),
      highSun: scaleRgb(hour.highSun, sun),
      lowSun: scaleRgb(hour.lowSun, sun),
      lamps: scaleRgb(hour.lamps, time === 'night' ? 1 : isClosed ? 1.5 : 1),
      screens: hour.screens,
    },
    haze: mixRgb(hour.horizon, covered, grey),
    sight: { calm: 9000, rain: 1500, snow: 900 }[weather],
    isClosed,
    cloudLight: mixRgb(hour.cloudLight, scaleRgb(covered, 1.25), grey),
    cloudShadow: mixRgb(hour.cloudShadow, scaleRgb(covered, 0.6), grey),
    brightness: hour.brightness * { calm: 1, rain: 0.7, snow: 1 }[weather],
  };
};
const grounds = { calm: 'dry', rain: 'wet', snow: 'snowy' } as const;

/** Returns a less vivid version of the colour, by mixing it with a grey of the same brightness. */
const faded = (colour: Rgb, share: number): Rgb => {
  const grey = colour[0] * 0.25 + colour[1] * 0.6 + colour[2] * 0.15;
  return mixRgb(colour, [grey, grey, grey], share);
};

export const allSceneLooks: readonly SceneLook[] = timesOfDay.flatMap((time) =>
  allWeathers.map((weather) => createSceneLook(time, weather)),
);
