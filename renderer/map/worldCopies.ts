/** A map that goes on past the 180° meridian: the same places lie a turn further on again. */
import { canonicalLongitude } from '../../rules/flight/longitudes.ts';

/** Every map is made with these: past the meridian the view jumps back to the world it began in. */
export const WORLD_COPY_MAP_OPTIONS = { worldCopyJump: true } as const;

/** Degrees, both within -180 to 180. */
interface LongitudeInterval {
  readonly minLon: number;
  readonly maxLon: number;
}

/** What of the world lies between the two edges of a view. */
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

/** Two views of one border both hold the airports on it. */
export const dedupeByIcao = <Airport extends { readonly icao: string }>(lists: readonly (readonly Airport[])[]): Airport[] => {
  const first = new Map<string, Airport>();
  for (const airport of lists.flat()) if (!first.has(airport.icao)) first.set(airport.icao, airport);
  return [...first.values()];
};
