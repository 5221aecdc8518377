/** Measures how far apart two airports are. */
import type { ReferenceQueries } from '../reference/referenceQueries.ts';
import { distanceNm } from '../rules/flight/greatCircle.ts';

/** Returns nautical miles, not rounded, or 0 when one of the airports isn't known. */
export const distanceBetween = ({ airports }: ReferenceQueries, fromIcao: string | null, toIcao: string | null): number => {
  const [from, to] = [fromIcao, toIcao].map((icao) => icao && airports.getByIcao(icao));
  return from && to ? distanceNm(from, to) : 0;
};
