/**
 * Decides by chance which airports have a mission for a crew that looks for one. The same search always gets the same result for
 * an airport, so the result can be computed again at any time.
 */

/** Returns the random number that a search gets for an airport: at least 0, and below 1. */
export const aiSearchDraw = (searchId: string, icao: string): number => {
  let hash = 0x811c9dc5;
  const text = `${searchId}:${icao.toUpperCase()}`;
  for (let index = 0; index < text.length; index += 1) hash = Math.imul(hash ^ text.charCodeAt(index), 0x01000193);
  // Without these steps, airport codes that differ in one letter would get nearly the same number.
  hash = Math.imul(hash ^ (hash >>> 16), 0x85ebca6b);
  hash = Math.imul(hash ^ (hash >>> 13), 0xc2b2ae35);
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32;
};

const chanceOfNone: Readonly<Record<string, number>> = { small_airport: 0.3, medium_airport: 0.2, large_airport: 0.15 };

/** Whether a mission begins at an airport of this type. Heliports, seaplane bases and other types never have one. */
export const aiMissionExists = (airportType: string, draw: () => number): boolean => draw() >= (chanceOfNone[airportType] ?? 1);
