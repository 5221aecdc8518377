/** Handles maps that go on past the 180° meridian, where the world is repeated. */
import { canonicalLongitude } from '../../rules/flight/longitudesOnRepeatingWorldMap.ts';

/**
 * The options of every map. The world is repeated to the east and west. After a move past the 180° meridian, the view jumps back
 * to the original copy of the world.
 */
export const WORLD_COPY_MAP_OPTIONS = { renderWorldCopies: true } as const;

/** In degrees. Both values are between -180 and 180. */
interface LongitudeInterval {
  readonly minLon: number;
  readonly maxLon: number;
}

/** Returns the longitudes between the two edges of a view, in two parts when the 180° meridian lies between them. */
export const splitCanonicalLongitudeBounds = (west: number, east: number): readonly LongitudeInterval[] => {
  if (!Number.isFinite(west) || !Number.isFinite(east)) return [];
  const span = east >= west ? east - west : east + 360 - west;
  if (span >= 360) return [{ minLon: -180, maxLon: 180 }];
  const minLon = canonicalLongitude(west);
  const end = minLon + span;
  if (end <= 180) return [{ minLon, maxLon: end }];
  return [
    { minLon, maxLon: 180 },
    { minLon: -180, maxLon: end - 360 },
  ];
};

/** Joins lists of airports. An airport on the border between two parts of the view is in both lists, and is kept once. */
export const dedupeByIcao = <Airport extends { readonly icao: string }>(lists: readonly (readonly Airport[])[]): Airport[] => {
  const first = new Map<string, Airport>();
  for (const airport of lists.flat()) if (!first.has(airport.icao)) first.set(airport.icao, airport);
  return [...first.values()];
};
