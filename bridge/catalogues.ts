/** Lets the page read the reference data: airports, aircraft types and people to hire. */
import type { AircraftMatch, CatalogueAircraft } from '../rules/records/aircraft.ts';
import type { Airport, AirportPlace, AirportType, AirportWithRunways, Runway } from '../rules/records/airports.ts';
import type { EmployeeRole, MasterEmployee } from '../rules/records/staff.ts';
import { anything, nullable, number, optional, record, text, textList } from './checks.ts';
import { answersWith, carriesPayload, noArguments, push, request, takesArguments, type UncheckedArgument } from './table.ts';

/**
 * The part of the map in which to find airports, in degrees. The farther the map is zoomed out, the larger an airport must be to
 * be found.
 */
interface AirportBoundsQuery {
  readonly minLat: number;
  readonly maxLat: number;
  readonly minLon: number;
  readonly maxLon: number;
  readonly zoom: number;
}

export type AirportInBounds = Pick<
  Airport,
  'icao' | 'name' | 'type' | 'lat' | 'lon' | 'municipality' | 'iso_country' | 'continent'
>;

interface RouteQuery {
  readonly fromIcao: string;
  readonly toIcao: string;
  readonly rangeNm: number;
}

type RouteStop = Pick<Airport, 'icao' | 'name' | 'municipality' | 'iso_country' | 'type' | 'lat' | 'lon'> & {
  readonly distFromPrev: number;
};

const optionalNumber = optional(nullable(number));
const optionalText = optional(nullable(text));

export const airportsAPI = {
  queryBounds: request(
    'airports:query-bounds',
    takesArguments<[bounds: AirportBoundsQuery]>(record),
    answersWith<readonly AirportInBounds[]>(),
  ),
  getByIcao: request('airports:get-by-icao', takesArguments<[icao: string]>(text), answersWith<AirportWithRunways | null>()),
  /** Returns the airports where no mission begins or ends. */
  getMissionExclusions: request(
    'airports:get-mission-exclusions',
    noArguments,
    answersWith<{ readonly version: string | number | null; readonly icaos: readonly string[] }>(),
  ),
  getRunway: request(
    'airports:get-runway',
    takesArguments<[icao: string, ident: string]>(text, text),
    answersWith<Pick<Runway, 'length_ft' | 'surface'> | null>(),
  ),
  getRandomWorldwide: request(
    'airports:get-random-worldwide',
    takesArguments<
      [
        count: number,
        excludeIcao?: string | null,
        maxNm?: number | null,
        centerLat?: number | null,
        centerLon?: number | null,
        minNm?: number | null,
        allowedTypes?: readonly AirportType[] | null,
      ]
    >(number, optionalText, optionalNumber, optionalNumber, optionalNumber, optionalNumber, optional(nullable(textList))),
    answersWith<readonly Pick<Airport, 'icao' | 'name' | 'type' | 'lat' | 'lon' | 'iso_country' | 'continent'>[]>(),
  ),
  /** Returns the airports of the route, including start and destination. */
  findRoute: request(
    'airports:find-route',
    takesArguments<[query: RouteQuery]>(record),
    answersWith<readonly RouteStop[] | null>(),
    (fromIcao: string, toIcao: string, rangeNm: number) => [{ fromIcao, toIcao, rangeNm }],
  ),
  getByIcaos: request(
    'airports:get-by-icaos',
    takesArguments<[icaos: readonly string[]]>(textList),
    answersWith<readonly AirportPlace[]>(),
  ),
  findNearestOfType: request(
    'airports:find-nearest-of-type',
    takesArguments<[airportType: UncheckedArgument<AirportType>, lat: UncheckedArgument<number>, lon: UncheckedArgument<number>]>(
      anything,
      anything,
      anything,
    ),
    answersWith<(AirportPlace & { readonly distNm: number }) | null>(),
  ),
} as const;

interface AircraftFilters {
  readonly category?: CatalogueAircraft['category'] | null;
  readonly grade?: string | null;
  readonly is_starter?: boolean | null;
}

export const aircraftAPI = {
  getAll: request(
    'aircraft:get-all',
    takesArguments<[filters?: AircraftFilters | null]>(optional(nullable(record))),
    answersWith<readonly CatalogueAircraft[]>(),
  ),
  getById: request('aircraft:get-by-id', takesArguments<[aircraft_id: string]>(text), answersWith<CatalogueAircraft | null>()),
  /** Returns the aircraft type in the catalogue that fits the aircraft in the simulator. */
  matchAtcType: request(
    'aircraft:match-atc-type',
    takesArguments<
      [
        atcType?: string | null,
        title?: string | null,
        atcModel?: string | null,
        liveryName?: string | null,
        liveryFolder?: string | null,
      ]
    >(optionalText, optionalText, optionalText, optionalText, optionalText),
    answersWith<AircraftMatch>(),
  ),
  /**
   * Called when the program has read which aircraft are installed in the simulator, or has failed to do so. From then on,
   * `matchAtcType` can return another aircraft type than before.
   */
  onIndexUpdated: push('aircraft:index-updated', carriesPayload<[]>()),
} as const;

export const employeesAPI = {
  getAll: request(
    'employees:get-all',
    takesArguments<[role?: UncheckedArgument<EmployeeRole | '', string>]>(optional(text)),
    answersWith<readonly MasterEmployee[]>(),
  ),
  getById: request('employees:get-by-id', takesArguments<[employee_id: string]>(text), answersWith<MasterEmployee | null>()),
} as const;
