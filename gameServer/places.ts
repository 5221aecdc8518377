/** How far airports lie apart. */
import type { Reference } from '../reference/reference.ts';
import { distanceNm } from '../rules/flight/greatCircle.ts';

/** Not rounded. 0 where one of them isn't known. */
export const distanceBetween = ({ airports }: Reference, fromIcao: string | null, toIcao: string | null): number => {
  const [from, to] = [fromIcao, toIcao].map((icao) => icao && airports.getByIcao(icao));
  return from && to ? distanceNm(from, to) : 0;
};
