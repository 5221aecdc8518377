/** Lets the page read the reference data: airports, aircraft types and people to hire. */
import type { AircraftMatch, CatalogueAircraft } from '../rules/records/aircraft.ts';
import type { Airport, AirportPlace, AirportType, AirportWithRunways, Runway } from '../rules/records/airports.ts';
import type { EmployeeRole, MasterEmployee } from '../rules/records/staff.ts';
import { anything, nullable, number, optional, record, text, texts } from './checks.ts';
import { answers, carries, none, push, request, takes, type Unjudged } from './table.ts';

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
    takes<[bounds: AirportBoundsQuery]>(record),
    answers<readonly AirportInBounds[]>(),
  ),
  getByIcao: request('airports:get-by-icao', takes<[icao: string]>(text), answers<AirportWithRunways | null>()),
  /** Returns the airports where no mission begins or ends. */
  getMissionExclusions: request(
    'airports:get-mission-exclusions',
    none,
    answers<{ readonly version: string | number | null; readonly icaos: readonly string[] }>(),
  ),
  getRunway: request(
    'airports:get-runway',
    takes<[icao: string, ident: string]>(text, text),
    answers<Pick<Runway, 'length_ft' | 'surface'> | null>(),
  ),
  getRandomWorldwide: request(
    'airports:get-random-worldwide',
    takes<
      [
        count: number,
        excludeIcao?: string | null,
        maxNm?: number | null,
        centerLat?: number | null,
        centerLon?: number | null,
        minNm?: number | null,
        allowedTypes?: readonly AirportType[] | null,
      ]
    >(number, optionalText, optionalNumber, optionalNumber, optionalNumber, optionalNumber, optional(nullable(texts))),
    answers<readonly Pick<Airport, 'icao' | 'name' | 'type' | 'lat' | 'lon' | 'iso_country' | 'continent'>[]>(),
  ),
  /** Returns the airports of the route, including start and destination. */
  findRoute: request(
    'airports:find-route',
    takes<[query: RouteQuery]>(record),
    answers<readonly RouteStop[] | null>(),
    (fromIcao: string, toIcao: string, rangeNm: number) => [{ fromIcao, toIcao, rangeNm }],
  ),
  getByIcaos: request('airports:get-by-icaos', takes<[icaos: readonly string[]]>(texts), answers<readonly AirportPlace[]>()),
  findNearestOfType: request(
    'airports:find-nearest-of-type',
    takes<[airportType: Unjudged<AirportType>, lat: Unjudged<number>, lon: Unjudged<number>]>(anything, anything, anything),
    answers<(AirportPlace & { readonly distNm: number }) | null>(),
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
    takes<[filters?: AircraftFilters | null]>(optional(nullable(record))),
    answers<readonly CatalogueAircraft[]>(),
  ),
  getById: request('aircraft:get-by-id', takes<[aircraft_id: string]>(text), answers<CatalogueAircraft | null>()),
  /** Returns the aircraft type in the catalogue that fits the aircraft in the simulator. */
  matchAtcType: request(
    'aircraft:match-atc-type',
    takes<
      [
        atcType?: string | null,
        title?: string | null,
        atcModel?: string | null,
        liveryName?: string | null,
        liveryFolder?: string | null,
      ]
    >(optionalText, optionalText, optionalText, optionalText, optionalText),
    answers<AircraftMatch>(),
  ),
  /**
   * Called when the program has read which aircraft are installed in the simulator, or has failed to do so. From then on,
   * `matchAtcType` can return another aircraft type than before.
   */
  onIndexUpdated: push('aircraft:index-updated', carries<[]>()),
} as const;

export const employeesAPI = {
  getAll: request(
    'employees:get-all',
    takes<[role?: Unjudged<EmployeeRole | '', string>]>(optional(text)),
    answers<readonly MasterEmployee[]>(),
  ),
  getById: request('employees:get-by-id', takes<[employee_id: string]>(text), answers<MasterEmployee | null>()),
} as const;
