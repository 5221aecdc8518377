/** Decides how far missions go, in nautical miles. */
import { EARTH_RADIUS_NM } from '../flight/greatCircle.ts';
import type { DistanceProfile } from './missionDistanceRulesByAircraft.ts';

const MISSION_MAX_RANGE_RATIO = 0.85;

export const missionMaxDistanceNm = (rangeNm: number): number => Math.round(rangeNm * MISSION_MAX_RANGE_RATIO * 1e6) / 1e6;

/**
 * Whether an aircraft type can fly missions of this distance. Returns false when the type's shortest mission or its range isn't
 * known.
 */
export const isMissionDistanceAllowed = (
  distanceNm: number,
  missionMinNm: number | null | undefined,
  rangeNm: number | null | undefined,
): boolean =>
  typeof missionMinNm === 'number' &&
  typeof rangeNm === 'number' &&
  missionMinNm <= distanceNm &&
  distanceNm <= missionMaxDistanceNm(rangeNm);

interface AirportBounds {
  readonly minLat: number;
  readonly maxLat: number;
  readonly minLon: number;
  readonly maxLon: number;
}

/**
 * Returns a box of coordinates that holds every place within the distance. A box that would cross a pole or the 180° meridian
 * covers all longitudes.
 */
export const getMissionCandidateBounds = (lat: number, lon: number, maxDistanceNm: number): AirportBounds => {
  const isValid =
    [lat, lon, maxDistanceNm].every(Number.isFinite) && Math.abs(lat) <= 90 && Math.abs(lon) <= 180 && maxDistanceNm >= 0;
  if (!isValid) throw new Error('Invalid mission candidate search coordinates or distance');

  const degrees = 180 / Math.PI;
  // Distances are rounded to whole miles, so an airport that is up to half a mile farther away still counts.
  const radius = Math.min(Math.PI, (maxDistanceNm + 0.5 + 0.000001) / EARTH_RADIUS_NM);
  const south = Math.max(-Math.PI / 2, lat / degrees - radius);
  const north = Math.min(Math.PI / 2, lat / degrees + radius);
  const box = { minLat: south * degrees, maxLat: north * degrees, minLon: -180, maxLon: 180 };
  if (south <= -Math.PI / 2 || north >= Math.PI / 2) return box;

  const halfWidth = Math.asin(Math.min(1, Math.sin(radius) / Math.cos(lat / degrees))) * degrees;
  return lon - halfWidth >= -180 && lon + halfWidth <= 180 ? { ...box, minLon: lon - halfWidth, maxLon: lon + halfWidth } : box;
};

/** How likely near, middle and far distances are, in percent. */
const WEIGHTS: Readonly<Record<DistanceProfile, readonly [number, number, number]>> = {
  short: [60, 30, 10],
  medium: [20, 50, 30],
  long: [10, 30, 60],
};

/** Returns a random distance between `min` and `max`. The profile decides how likely each third of the span is. */
export const targetDistance = (min: number, max: number, profile: DistanceProfile, rng: () => number): number => {
  const third = (max - min) / 3;
  const [near, middle] = WEIGHTS[profile];
  const roll = rng() * 100;
  const part = roll < near ? 0 : roll < near + middle ? 1 : 2;
  return Math.round(min + third * part + rng() * third);
};

interface DistanceBand {
  readonly min: number;
  readonly max: number;
  readonly weight: number;
  readonly band: number;
}

/**
 * Divides the distances from `min` to `max` into those of flights that last up to one hour, up to three hours, and longer. Each
 * flight cruises for 25 minutes less than it lasts.
 */
export const generalMissionDistanceBands = (
  min: number,
  max: number,
  cruiseKts: number,
  profile: DistanceProfile,
): readonly DistanceBand[] => {
  if (![min, max, cruiseKts].every(Number.isFinite) || cruiseKts <= 0) return [];
  const low = Math.max(1, Math.ceil(min));
  const high = Math.floor(max);
  const oneHour = Math.floor((cruiseKts * 35) / 60);
  const threeHours = Math.floor((cruiseKts * 155) / 60);
  const [near, middle, far] = WEIGHTS[profile];
  return [
    { min: low, max: Math.min(high, oneHour), weight: near, band: 0 },
    { min: Math.max(low, oneHour + 1), max: Math.min(high, threeHours), weight: middle, band: 1 },
    { min: Math.max(low, threeHours + 1), max: high, weight: far, band: 2 },
  ].filter((band) => band.min <= band.max);
};

/** Returns a random distance between `min` and `max` in whole miles, or null when no distance is possible. */
export const pickGeneralMissionDistance = (
  min: number,
  max: number,
  cruiseKts: number,
  profile: DistanceProfile,
  rng: () => number,
): number | null => {
  const bands = generalMissionDistanceBands(min, max, cruiseKts, profile);
  if (!bands.length) return null;
  let roll = rng() * bands.reduce((sum, { weight }) => sum + weight, 0);
  const picked =
    bands.find(({ weight }) => {
      roll -= weight;
      return roll < 0;
    }) ?? bands.at(-1);
  return picked ? picked.min + Math.min(picked.max - picked.min, Math.floor(rng() * (picked.max - picked.min + 1))) : null;
};
