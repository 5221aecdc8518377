/** Which airports have a mission for a searching crew. Nothing is stored: the same search always draws the same. */

/** From 0 up to, but not including, 1. */
export const aiSearchDraw = (searchId: string, icao: string): number => {
  let hash = 0x811c9dc5;
  const text = `${searchId}:${icao.toUpperCase()}`;
  for (let index = 0; index < text.length; index += 1) hash = Math.imul(hash ^ text.charCodeAt(index), 0x01000193);
  // Codes that differ in one letter would otherwise draw much the same.
  hash = Math.imul(hash ^ (hash >>> 16), 0x85ebca6b);
  hash = Math.imul(hash ^ (hash >>> 13), 0xc2b2ae35);
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32;
};

const chanceOfNone: Readonly<Record<string, number>> = { small_airport: 0.3, medium_airport: 0.2, large_airport: 0.15 };

/** Heliports, seaplane bases and the like never have one. */
export const aiMissionExists = (airportType: string, draw: () => number): boolean => draw() >= (chanceOfNone[airportType] ?? 1);
