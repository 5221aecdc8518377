/** Checks the requests with which players and tests start or change a simulated flight. */
import type { ReferenceQueries } from '../reference/referenceQueries.ts';
import { haversineNm } from '../rules/flight/greatCircle.ts';
import type { AirportWithRunways } from '../rules/records/airports.ts';
import { type LandingGrade, landingGrades } from '../rules/records/mission.ts';
import { aircraftIdentityOf } from './flight/aircraftIdentity.ts';
import { planFlight } from './flight/flightPlan.ts';
import type { Touchdown } from './flight/landing.ts';
import type { LoadedFlight, SimulatorCommand } from './simulator.ts';

export interface FlightRequest {
  /** Airport codes. */
  readonly from: string;
  readonly to: string;
  /** The id, short name or full name in the catalogue, such as "SP002". If it is absent, a type with enough range is chosen. */
  readonly aircraft?: string;
  readonly livery?: string;
  /** 1 is real time, 1000 the maximum. Near the ground the flight is slower, so that the landing can be measured. */
  readonly simRate?: number;
  readonly landing?: LandingGrade | Partial<Touchdown>;
  readonly parkedSec?: number;
  readonly seed?: number;
}

type Fields = Readonly<Record<string, unknown>>;
type Accepts<Value> = (value: unknown) => value is Value;

const text = (value: unknown): value is string => typeof value === 'string' && value !== '';
const flag = (value: unknown): value is boolean => typeof value === 'boolean';
const isTrue = (value: unknown): value is true => value === true;
const amount = (value: unknown): value is number => typeof value === 'number' && value >= 0 && value < 1e6;
const aboveZero = (value: unknown): value is number => amount(value) && value > 0;
const simRate = (value: unknown): value is number => aboveZero(value) && value <= 1000;
const oneOf =
  <const Value extends string>(...values: readonly Value[]): Accepts<Value> =>
  (value): value is Value =>
    (values as readonly unknown[]).includes(value);
const touchdown = (value: unknown): value is Partial<Touchdown> =>
  typeof value === 'object' && [Object(value).fpm, Object(value).gForce].every((part) => part === undefined || aboveZero(part));
const landing = (value: unknown): value is LandingGrade | Partial<Touchdown> =>
  oneOf(...landingGrades)(value) || touchdown(value);

const optional = <Value>(fields: Fields, name: string, accepts: Accepts<Value>): Value | undefined => {
  const value = fields[name] ?? undefined;
  if (value === undefined || accepts(value)) return value;
  throw new Error(`INVALID_${name.toUpperCase()}`);
};

const findAirport = ({ airports }: ReferenceQueries, code: string | undefined): AirportWithRunways => {
  const airport = airports.getByIcao((code ?? '').toUpperCase());
  if (!airport) throw new Error('AIRPORT_NOT_FOUND');
  return airport;
};

/** Returns a small aircraft for a short flight, and otherwise one that reaches every airport. */
const usualAircraft = (from: AirportWithRunways, to: AirportWithRunways): string =>
  haversineNm(from.lat, from.lon, to.lat, to.lon) < 700 ? 'SP002' : 'AL008';

export const createSimulatedFlight = (reference: ReferenceQueries, request: unknown): LoadedFlight => {
  const fields: Fields = Object(request);
  const [from, to] = [
    findAirport(reference, optional(fields, 'from', text)),
    findAirport(reference, optional(fields, 'to', text)),
  ];
  const wished = (optional(fields, 'aircraft', text) ?? usualAircraft(from, to)).toUpperCase();
  const aircraft = reference.aircraft
    .getAll()
    .find(({ aircraft_id, short_name, display_name }) =>
      [aircraft_id, short_name, display_name].some((name) => name?.toUpperCase() === wished),
    );
  if (!aircraft) throw new Error('AIRCRAFT_NOT_FOUND');
  return {
    request,
    from: from.icao,
    to: to.icao,
    simRate: optional(fields, 'simRate', simRate) ?? 1,
    identity: aircraftIdentityOf(aircraft, optional(fields, 'livery', text)),
    plan: planFlight({
      from,
      to,
      aircraft,
      landing: optional(fields, 'landing', landing),
      parkedSec: optional(fields, 'parkedSec', amount),
      seed: optional(fields, 'seed', amount),
    }),
  };
};

export const readSimulatorCommand = (request: unknown): SimulatorCommand => {
  const fields: Fields = Object(request);
  return {
    simRate: optional(fields, 'simRate', simRate),
    paused: optional(fields, 'paused', flag),
    slewing: optional(fields, 'slewing', flag),
    teleport: optional(fields, 'teleport', isTrue),
    crash: optional(fields, 'crash', oneOf('FLOW', 'CRASHED')),
    connected: optional(fields, 'connected', flag),
    end: optional(fields, 'end', isTrue),
  };
};
