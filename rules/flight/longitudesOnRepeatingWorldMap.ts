/** Converts longitudes for a map that repeats the world to both sides. */

/** A point of a path, in degrees. */
export type PathPoint = readonly [lat: number, lon: number];

/** Moves the longitude by whole turns of 360°, as near to `reference` as possible. */
export const nearestWorldLongitude = (longitude: number, reference: number): number => {
  const turns = Math.round((reference - longitude) / 360);
  return Number.isFinite(turns) ? longitude + 360 * turns : longitude;
};

/** Returns the longitude in the range from -180 to 180. On the 180° meridian, the longitude keeps its sign. */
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
