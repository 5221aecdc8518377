/** The time of day at an airport, by the clocks of its country. */
import { calcLocalStr as calcStrAt, resolveUtcOffsetHours } from '../time/localTime.ts';
import { getUtcNow } from '../time/utcTime.ts';
import type { SceneTime } from './weatherScene.ts';

/** Takes and gives a time of day such as "09:05". */
export const calcLocalStr = (isoCountry: string | null, lat: number | null, lon: number | null, utcStr: string): string =>
  calcStrAt(resolveUtcOffsetHours(isoCountry, lat, lon), utcStr);

/** As seen from a cockpit, where the evening colours come at dawn too. Airports are drawn by the time of their scene. */
export const getLocalTimeOfDay = (isoCountry: string | null, lat: number | null, lon: number | null): SceneTime => {
  const hour = (getUtcNow() / 3_600_000 + resolveUtcOffsetHours(isoCountry, lat, lon) + 24) % 24;
  if (hour >= 6 && hour < 18) return 'day';
  return hour >= 4 && hour < 21 ? 'evening' : 'night';
};
