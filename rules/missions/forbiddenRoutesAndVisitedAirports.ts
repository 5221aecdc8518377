/**
 * Decides between which countries and airports missions are allowed. Countries are given as two-letter codes, and airports as the
 * codes of the reference database.
 */
import type { Airport } from '../records/airports.ts';

const codes = (list: string): ReadonlySet<string> => new Set(list.split(' '));

const IL_BLOCKED = codes('IR LB SY IQ KW LY YE DZ PK BD MY BN');
const RU_BLOCKED = codes(
  'AT BE BG HR CY CZ DK EE FI FR DE GR HU IE IT LV LT LU MT NL PL PT RO SK SI ES SE GB US CA AU JP KR NO IS AL',
);

/** The only airports with missions between Taiwan and the mainland. */
const TW_DEP_ALLOWED = codes('RCTP RCKH');
const CN_DEST_ALLOWED = codes('ZSSS ZSPD ZBAA ZGGG ZGSZ ZSNJ ZSHC ZUCK ZUUU ZHCC ZGKL');

const isBlockedBothWays = (one: string, other: string): boolean =>
  (one === 'IL' && IL_BLOCKED.has(other)) ||
  (one === 'XK' && other === 'RS') ||
  (one === 'IN' && other === 'PK') ||
  (one === 'RU' && RU_BLOCKED.has(other));

/**
 * Whether offers from the first country to the second are forbidden on the mission board. Only the flight back to the hub is
 * exempt.
 */
export const isHardBlocked = (depCountry: string, arrCountry: string): boolean =>
  isBlockedBothWays(depCountry, arrCountry) ||
  isBlockedBothWays(arrCountry, depCountry) ||
  (depCountry === 'US' && arrCountry === 'CU');

type RouteEnd = Pick<Airport, 'icao' | 'iso_country'>;

const crossesStrait = (taiwan: RouteEnd, mainland: RouteEnd): boolean =>
  taiwan.iso_country === 'TW' && mainland.iso_country === 'CN';

export const isRouteAllowed = (departure: RouteEnd, arrival: RouteEnd): boolean => {
  if (isHardBlocked(departure.iso_country, arrival.iso_country)) return false;
  if (crossesStrait(departure, arrival)) return TW_DEP_ALLOWED.has(departure.icao) && CN_DEST_ALLOWED.has(arrival.icao);
  if (crossesStrait(arrival, departure)) return TW_DEP_ALLOWED.has(arrival.icao) && CN_DEST_ALLOWED.has(departure.icao);
  return !(departure.iso_country === 'CU' && arrival.iso_country === 'US');
};

/** Returns the codes in capitals, as the functions below compare them. */
export const toUppercaseAirportCodes = (icaos: readonly string[]): ReadonlySet<string> =>
  new Set(icaos.map((icao) => icao.toUpperCase()));

/**
 * Whether a mission can connect the two airports. `exclusions` are the airports without missions, from `toUppercaseAirportCodes`.
 */
export const isMissionRouteAllowed = (exclusions: ReadonlySet<string>, departure: string, arrival: string): boolean =>
  !exclusions.has(departure.toUpperCase()) && !exclusions.has(arrival.toUpperCase());

export const buildVisitedSet = toUppercaseAirportCodes;

export const isUnvisited = (visited: ReadonlySet<string>, icao: string): boolean => !visited.has(icao.toUpperCase());
