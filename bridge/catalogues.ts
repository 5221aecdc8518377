/** The shipped reference data: airports, aircraft types with the simulator's aircraft, employees. */
import { anything, list, number, optional, record, text } from './checks.ts';
import { answers, carries, none, push, request, takes } from './table.ts';

type Row = Record<string, unknown>;

export const airportsAPI = {
  queryBounds: request('airports:query-bounds', takes<[bounds: Row]>(record), answers<Row[]>()),
  getByIcao: request('airports:get-by-icao', takes<[icao: string]>(text), answers<Row | null>()),
  getMissionExclusions: request('airports:get-mission-exclusions', none, answers<{ version: unknown; icaos: string[] }>()),
  getRunway: request(
    'airports:get-runway',
    takes<[icao: string, ident: string]>(text, text),
    answers<{ length_ft: number | null; surface: string | null } | null>(),
  ),
  getRandomWorldwide: request(
    'airports:get-random-worldwide',
    takes<
      [
        count: number,
        excludeIcao?: unknown,
        maxNm?: unknown,
        centerLat?: unknown,
        centerLon?: unknown,
        minNm?: unknown,
        allowedTypes?: unknown,
      ]
    >(number, anything, anything, anything, anything, anything, anything),
    answers<Row[]>(),
  ),
  findRoute: request(
    'airports:find-route',
    takes<[query: { fromIcao: string; toIcao: string; rangeNm: number }]>(record),
    answers<Row[] | null>(),
    (fromIcao: string, toIcao: string, rangeNm: number) => [{ fromIcao, toIcao, rangeNm }],
  ),
  getByIcaos: request(
    'airports:get-by-icaos',
    takes<[icaos: string[]]>(list),
    answers<{ icao: string; name: string; lat: number; lon: number }[]>(),
  ),
  findNearestOfType: request(
    'airports:find-nearest-of-type',
    takes<[airportType: string, lat: number, lon: number]>(text, number, number),
    answers<{ icao: string; name: string; lat: number; lon: number; distNm: number } | null>(),
  ),
} as const;

export const aircraftAPI = {
  getAll: request('aircraft:get-all', takes<[filters?: Row]>(optional(record)), answers<Row[]>()),
  getById: request('aircraft:get-by-id', takes<[aircraft_id: string]>(text), answers<Row | null>()),
  matchAtcType: request(
    'aircraft:match-atc-type',
    takes<[atcType: unknown, title: unknown, atcModel: unknown, liveryName: unknown, liveryFolder: unknown]>(
      anything,
      anything,
      anything,
      anything,
      anything,
    ),
    answers<unknown>(),
  ),
  /** The index of installed aircraft is finished, or has failed. */
  onIndexUpdated: push('aircraft:index-updated', carries<[]>()),
} as const;

export const employeesAPI = {
  getAll: request('employees:get-all', takes<[role?: string]>(optional(text)), answers<Row[]>()),
  getById: request('employees:get-by-id', takes<[employee_id: string]>(text), answers<Row | null>()),
} as const;
