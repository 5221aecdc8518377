/** Stands in for the outside service that plans flights. Instead of a player's id it takes a route, such as "RKPU-RKJM". */
import type { ReferenceQueries } from '../reference/referenceQueries.ts';
import { msfsAirportCode } from '../rules/airports/airportCodesInSaveAndSimulator.ts';
import { createArc, haversineNm } from '../rules/flight/greatCircle.ts';

const FIX_EVERY_NM = 60;
const syllables = ['KA', 'LO', 'MI', 'NE', 'RU', 'SO', 'TA', 'VE'];

/** Invents the name of a waypoint: five letters, always the same for the same index. */
const fixName = (index: number): string => `${syllables[index % 8]}${syllables[(index * 3 + 1) % 8]}${'XPBDN'.charAt(index % 5)}`;

/**
 * Plans a flight between the two airports that `pilotId` names, such as "RKPU-RKJM". Returns null when one of them is unknown.
 */
export const createFlightPlan = ({ airports }: ReferenceQueries, pilotId: string): object | null => {
  const [from, to] = pilotId.split('-').map((code) => airports.getByIcao(code.trim().toUpperCase()));
  if (!from || !to) return null;
  const arc = createArc(from, to);
  const legs = Math.max(3, Math.round(haversineNm(from.lat, from.lon, to.lat, to.lon) / FIX_EVERY_NM));
  const fixes = Array.from({ length: legs - 1 }, (_, index) => {
    const [lat, lon] = arc.pointAt((index + 1) / legs);
    return { ident: fixName(index), pos_lat: lat.toFixed(6), pos_long: lon.toFixed(6) };
  });
  const end = { ident: msfsAirportCode(to.icao), pos_lat: String(to.lat), pos_long: String(to.lon) };
  const names = fixes.map(({ ident }) => ident);
  return {
    origin: { icao_code: msfsAirportCode(from.icao), plan_rwy: from.runways[0]?.le_ident ?? '', sid_ident: `${names[0]}1A` },
    destination: {
      icao_code: msfsAirportCode(to.icao),
      plan_rwy: to.runways[0]?.le_ident ?? '',
      star_ident: `${names.at(-1)}2B`,
    },
    general: { route: names.join(' DCT ') },
    navlog: { fix: [...fixes, end] },
  };
};
