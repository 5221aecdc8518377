/** How far airports lie apart. */
import type { Reference } from '../reference/reference.ts';
import { haversineNm } from '../rules/flight/greatCircle.ts';
import type { Position } from '../rules/records/columns.ts';

export const distanceNm = (from: Position, to: Position): number => haversineNm(from.lat, from.lon, to.lat, to.lon);

/** Not rounded. 0 where one of them isn't known. */
export const distanceBetween = ({ airports }: Reference, fromIcao: string | null, toIcao: string | null): number => {
  const [from, to] = [fromIcao, toIcao].map((icao) => icao && airports.getByIcao(icao));
  return from && to ? distanceNm(from, to) : 0;
};
