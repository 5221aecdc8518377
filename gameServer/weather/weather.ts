/** Invents the weather of a place: the same for everybody, similar at nearby places, and new each half hour. */
import { toFlightWeatherCategory } from '../../rules/flight/flightWeatherCategory.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { FlightCategory } from '../../rules/records/mission.ts';
import { gradualRandomValue } from './gradualRandomValue.ts';

export const HALF_HOUR_MS = 1_800_000;
const DAY_MS = 86_400_000;
const RADIANS = Math.PI / 180;

type Place = Pick<Airport, 'lat' | 'lon'>;

export interface Weather {
  /** 0 for the best weather, 1 for the worst. */
  readonly badness: number;
  /** Feet above the ground, rounded to hundreds. Null without a ceiling. */
  readonly ceilingFt: number | null;
  readonly visibilityM: number;
  /** The direction from which the wind blows, in degrees, rounded to tens. */
  readonly windDir: number;
  readonly windKts: number;
  readonly gustKts: number | null;
  /** At sea level, in degrees Celsius. */
  readonly temperature: number;
  /** Degrees between temperature and dew point. */
  readonly spread: number;
  readonly pressureHpa: number;
  readonly thunder: boolean;
}

/**
 * Each row holds a `badness` and its ceiling in feet. In `visibilities`, it holds a `badness` and its visibility in metres.
 * Values between two rows are interpolated.
 */
const ceilings = [
  [0.5, 9000],
  [0.72, 3000],
  [0.88, 1000],
  [0.96, 500],
  [1, 100],
] as const;
const visibilities = [
  [0.72, 9999],
  [0.721, 8000],
  [0.88, 4900],
  [0.96, 1700],
  [1, 200],
] as const;

const between = (table: readonly (readonly [limit: number, value: number])[], at: number): number => {
  const next = table.findIndex(([limit]) => at <= limit);
  const [from, to] = [table[next - 1], table[next]];
  if (!from || !to) return (to ?? table[table.length - 1])?.[1] ?? 0;
  return from[1] + ((to[1] - from[1]) * (at - from[0])) / (to[0] - from[0]);
};

/** Spreads sums of `gradualRandomValue` evenly over 0 to 1, since most of them are near the middle. */
const toShare = (sum: number, spread: number): number => 1 / (1 + Math.exp(-(sum - 0.5) / spread));

const roundTo = (value: number, step: number): number => Math.round(value / step) * step;

const temperatureAt = ({ lat, lon }: Place, now: number, badness: number): number => {
  const yearly = 29 - 27 * (lat / 60) ** 2;
  const midsummer = Math.cos(((now / DAY_MS / 365.2425) % 1) * 2 * Math.PI - (200 / 365) * 2 * Math.PI);
  const localHour = (now % DAY_MS) / 3_600_000 + lon / 15;
  const warmestHour = Math.cos(((localHour - 15) / 24) * 2 * Math.PI);
  return yearly + 10 * Math.sin(lat * RADIANS) * midsummer + 4 * (1 - badness / 2) * warmestHour;
};

export const weatherAt = (place: Place, now: number): Weather => {
  const { lat, lon } = place;
  const slot = Math.floor(now / HALF_HOUR_MS);
  const globe = [Math.cos(lat * RADIANS) * Math.cos(lon * RADIANS), Math.cos(lat * RADIANS) * Math.sin(lon * RADIANS)] as const;
  /** Returns a random value that stays similar over `size` nautical miles and for `slots` half hours. */
  const field = (layer: number, size: number, slots: number): number => {
    const scale = 3440 / size;
    const [x, y, z] = [globe[0] * scale, globe[1] * scale, Math.sin(lat * RADIANS) * scale];
    return gradualRandomValue(x + layer * 71.3, y + layer * 37.7, z, slot / slots + layer * 13.1);
  };

  const front = field(1, 600, 16);
  const badness = toShare(0.72 * front + 0.28 * field(2, 130, 5), 0.072);
  const ceiling = roundTo(between(ceilings, badness), 100);
  const windKts = Math.round(2 + 9 * field(3, 400, 8) + 13 * badness * field(4, 250, 4));
  const temperature = temperatureAt(place, now, badness) + 8 * (field(5, 900, 24) - 0.5);
  return {
    badness,
    ceilingFt: badness > 0.5 ? ceiling : null,
    // Weather reports have only four digits for the visibility: 9999 means 10 km or more.
    visibilityM: Math.min(9999, roundTo(between(visibilities, badness), 100)),
    windDir: roundTo(720 * field(6, 700, 20), 10) % 360 || 360,
    windKts,
    gustKts: windKts >= 15 ? windKts + Math.round(6 + 8 * field(7, 60, 2)) : null,
    temperature,
    spread: Math.max(0, 14 * (1 - badness) - 1),
    pressureHpa: Math.round(1032 - 34 * front),
    thunder: badness > 0.8 && temperature > 18 && field(8, 80, 3) > 0.55,
  };
};

const METRES_PER_MILE = 1609.34;

/** Returns the flight category that a client reads from the weather report of this place. */
export const getFlightWeatherCategory = (place: Place, now: number): FlightCategory => {
  const { ceilingFt, visibilityM } = weatherAt(place, now);
  return toFlightWeatherCategory(ceilingFt, visibilityM / METRES_PER_MILE);
};
