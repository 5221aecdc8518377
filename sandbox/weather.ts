/** The weather at every airport: plausible, the same for everybody, and new with each half hour. */
import type { FlightCategory } from '../rules/records/mission.ts';

const HALF_HOUR_MS = 1_800_000;

/** Of a hundred airports so many have at best such weather. */
const shares: readonly (readonly [limit: number, category: FlightCategory])[] = [
  [4, 'LIFR'],
  [12, 'IFR'],
  [28, 'MVFR'],
];

/** 0 to below 1, always the same for the same text. */
export const hashShare = (text: string): number => {
  let hash = 2_166_136_261;
  for (const sign of text) hash = Math.imul(hash ^ sign.charCodeAt(0), 16_777_619);
  hash = Math.imul(hash ^ (hash >>> 15), 2_246_822_519);
  return ((hash ^ (hash >>> 13)) >>> 0) / 2 ** 32;
};

export const flightCategoryAt = (icao: string, now: number): FlightCategory => {
  const share = 100 * hashShare(`${icao} ${Math.floor(now / HALF_HOUR_MS)}`);
  return shares.find(([limit]) => share < limit)?.[1] ?? 'VFR';
};
