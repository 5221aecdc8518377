/** Lets the page read the reference data: airports, aircraft types and people to hire. */
import type { AircraftMatch, CatalogueAircraft } from '../rules/records/aircraft.ts';
import type { Airport, AirportNameAndPosition, AirportType, AirportWithRunways, Runway } from '../rules/records/airports.ts';
import type { EmployeeRole, MasterEmployee } from '../rules/records/staff.ts';
import { absentOr, anyObject, anything, listOf, nullOr, number, type Shape, text } from '../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  declarePayloadType,
  noArguments,
  pushChannel,
  requestChannel,
  type UncheckedArgument,
} from './channelDeclarations.ts';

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

const optionalNumber = absentOr(nullOr(number));
const optionalText = absentOr(nullOr(text));
const airportTypes = absentOr(nullOr(listOf(text as Shape<AirportType>)));

export const airportsAPI = {
  queryBounds: requestChannel(
    'airports:query-bounds',
    declareArguments<[bounds: AirportBoundsQuery]>(anyObject),
    declareAnswerType<readonly AirportInBounds[]>(),
  ),
  getByIcao: requestChannel(
    'airports:get-by-icao',
    declareArguments<[icao: string]>(text),
    declareAnswerType<AirportWithRunways | null>(),
  ),
  /** Returns the airports where no mission begins or ends. */
  getMissionExclusions: requestChannel(
    'airports:get-mission-exclusions',
    noArguments,
    declareAnswerType<{ readonly version: string | number | null; readonly icaos: readonly string[] }>(),
  ),
  getRunway: requestChannel(
    'airports:get-runway',
    declareArguments<[icao: string, ident: string]>(text, text),
    declareAnswerType<Pick<Runway, 'length_ft' | 'surface'> | null>(),
  ),
  getRandomWorldwide: requestChannel(
    'airports:get-random-worldwide',
    declareArguments<
      [
        count: number,
        excludeIcao?: string | null,
        maxNm?: number | null,
        centerLat?: number | null,
        centerLon?: number | null,
        minNm?: number | null,
        allowedTypes?: readonly AirportType[] | null,
      ]
    >(number, optionalText, optionalNumber, optionalNumber, optionalNumber, optionalNumber, airportTypes),
    declareAnswerType<readonly Pick<Airport, 'icao' | 'name' | 'type' | 'lat' | 'lon' | 'iso_country' | 'continent'>[]>(),
  ),
  /** Returns the airports of the route, including start and destination. */
  findRoute: requestChannel(
    'airports:find-route',
    declareArguments<[query: RouteQuery]>(anyObject),
    declareAnswerType<readonly RouteStop[] | null>(),
    (fromIcao: string, toIcao: string, rangeNm: number) => [{ fromIcao, toIcao, rangeNm }],
  ),
  getByIcaos: requestChannel(
    'airports:get-by-icaos',
    declareArguments<[icaos: readonly string[]]>(listOf(text)),
    declareAnswerType<readonly AirportNameAndPosition[]>(),
  ),
  findNearestOfType: requestChannel(
    'airports:find-nearest-of-type',
    declareArguments<
      [airportType: UncheckedArgument<AirportType>, lat: UncheckedArgument<number>, lon: UncheckedArgument<number>]
    >(anything, anything, anything),
    declareAnswerType<(AirportNameAndPosition & { readonly distNm: number }) | null>(),
  ),
} as const;

interface AircraftFilters {
  readonly category?: CatalogueAircraft['category'] | null;
  readonly grade?: string | null;
  readonly is_starter?: boolean | null;
}

export const aircraftAPI = {
  getAll: requestChannel(
    'aircraft:get-all',
    declareArguments<[filters?: AircraftFilters | null]>(absentOr(nullOr(anyObject))),
    declareAnswerType<readonly CatalogueAircraft[]>(),
  ),
  getById: requestChannel(
    'aircraft:get-by-id',
    declareArguments<[aircraft_id: string]>(text),
    declareAnswerType<CatalogueAircraft | null>(),
  ),
  /** Returns the aircraft type in the catalogue that fits the aircraft in the simulator. */
  matchAtcType: requestChannel(
    'aircraft:match-atc-type',
    declareArguments<
      [
        atcType?: string | null,
        title?: string | null,
        atcModel?: string | null,
        liveryName?: string | null,
        liveryFolder?: string | null,
      ]
    >(optionalText, optionalText, optionalText, optionalText, optionalText),
    declareAnswerType<AircraftMatch>(),
  ),
  /**
   * Called when the program has read which aircraft are installed in the simulator, or has failed to do so. From then on,
   * `matchAtcType` can return another aircraft type than before.
   */
  onIndexUpdated: pushChannel('aircraft:index-updated', declarePayloadType<[]>()),
} as const;

export const employeesAPI = {
  getAll: requestChannel(
    'employees:get-all',
    declareArguments<[role?: UncheckedArgument<EmployeeRole | '', string>]>(absentOr(text)),
    declareAnswerType<readonly MasterEmployee[]>(),
  ),
  getById: requestChannel(
    'employees:get-by-id',
    declareArguments<[employee_id: string]>(text),
    declareAnswerType<MasterEmployee | null>(),
  ),
} as const;
