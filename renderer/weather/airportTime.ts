/** Computes the local time at an airport, and whether it is day or night there. */
import { calcLocalStr as calcStrAt, resolveUtcOffsetHours } from '../time/localTime.ts';
import { getUtcNow } from '../time/utcTime.ts';
import type { SceneTime } from './weatherScene.ts';

/** Converts a UTC time such as "09:05" into the airport's local time. */
export const calcLocalStr = (isoCountry: string | null, lat: number | null, lon: number | null, utcStr: string): string =>
  calcStrAt(resolveUtcOffsetHours(isoCountry, lat, lon), utcStr);

/** Returns the time of day for the cockpit picture, which shows dawn as evening. Airport pictures use `resolveTime` instead. */
export const getLocalTimeOfDay = (isoCountry: string | null, lat: number | null, lon: number | null): SceneTime => {
  const hour = (getUtcNow() / 3_600_000 + resolveUtcOffsetHours(isoCountry, lat, lon) + 24) % 24;
  if (hour >= 6 && hour < 18) return 'day';
  return hour >= 4 && hour < 21 ? 'evening' : 'night';
};
