/** Longitudes on a map that repeats the world to both sides. */

/** Degrees. Not read-only, so that a map takes it as it is. */
export type PathPoint = [lat: number, lon: number];

/** The copy of a longitude that lies nearest another one, whole turns away. */
export const nearestWorldLongitude = (longitude: number, reference: number): number => {
  const turns = Math.round((reference - longitude) / 360);
  return Number.isFinite(turns) ? longitude + 360 * turns : longitude;
};

/** The same longitude within -180 to 180; one that was positive ends at 180, not at -180. */
export const canonicalLongitude = (longitude: number): number => {
  if (Math.abs(longitude) <= 180) return longitude;
  const turned = ((((longitude + 180) % 360) + 360) % 360) - 180;
  return turned === -180 && longitude > 0 ? 180 : turned;
};

/** Makes a path continuous: past 179° it goes on to 181° instead of jumping to -179°. */
export const unwrapLongitudePath = (path: readonly PathPoint[], referenceLongitude?: number): PathPoint[] => {
  let previous = referenceLongitude;
  return path.map(([lat, lon]) => {
    previous = previous === undefined ? lon : nearestWorldLongitude(lon, previous);
    return [lat, previous];
  });
};
