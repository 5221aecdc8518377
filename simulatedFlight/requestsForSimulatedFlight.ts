/** Checks the requests with which players and tests start or change a simulated flight. */
import type { ReferenceQueries } from '../reference/referenceQueries.ts';
import { distanceNm } from '../rules/flight/greatCircle.ts';
import type { AirportWithRunways } from '../rules/records/airports.ts';
import { type LandingGrade, landingGrades } from '../rules/records/mission.ts';
import {
  absentIfNull,
  absentOr,
  either,
  type Fields,
  nonEmptyText,
  numberWithin,
  oneOf,
  type Shape,
  shapeWithFields,
  trueOrFalse,
  unfitValueMarker,
} from '../rules/valueShapes.ts';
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

const simRate = numberWithin(Number.MIN_VALUE, 1000);
const amount = numberWithin(0, 1e6);
const amountAboveZero = numberWithin(Number.MIN_VALUE, 1e6);
const touchdown = shapeWithFields<Partial<Touchdown>>({
  fpm: absentOr(amountAboveZero),
  gForce: absentOr(amountAboveZero),
});
const landing = either(oneOf(...landingGrades), touchdown);

const readOptionalField = <T>(fields: Fields, name: string, shape: Shape<T>): T | undefined => {
  const read = absentIfNull(shape)(fields[name]);
  if (read === unfitValueMarker) throw new Error(`INVALID_${name.toUpperCase()}`);
  return read;
};

const findAirport = ({ airports }: ReferenceQueries, code: string | undefined): AirportWithRunways => {
  const airport = airports.getByIcao((code ?? '').toUpperCase());
  if (!airport) throw new Error('AIRPORT_NOT_FOUND');
  return airport;
};

/** Returns a small aircraft for a short flight, and otherwise one that reaches every airport. */
const usualAircraft = (from: AirportWithRunways, to: AirportWithRunways): string =>
  distanceNm(from, to) < 700 ? 'SP002' : 'AL008';

export const createSimulatedFlight = (reference: ReferenceQueries, request: unknown): LoadedFlight => {
  const fields: Fields = Object(request);
  const [from, to] = [
    findAirport(reference, readOptionalField(fields, 'from', nonEmptyText)),
    findAirport(reference, readOptionalField(fields, 'to', nonEmptyText)),
  ];
  const wished = (readOptionalField(fields, 'aircraft', nonEmptyText) ?? usualAircraft(from, to)).toUpperCase();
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
    simRate: readOptionalField(fields, 'simRate', simRate) ?? 1,
    identity: aircraftIdentityOf(aircraft, readOptionalField(fields, 'livery', nonEmptyText)),
    plan: planFlight({
      from,
      to,
      aircraft,
      landing: readOptionalField(fields, 'landing', landing),
      parkedSec: readOptionalField(fields, 'parkedSec', amount),
      seed: readOptionalField(fields, 'seed', amount),
    }),
  };
};

export const readSimulatorCommand = (request: unknown): SimulatorCommand => {
  const fields: Fields = Object(request);
  return {
    simRate: readOptionalField(fields, 'simRate', simRate),
    paused: readOptionalField(fields, 'paused', trueOrFalse),
    slewing: readOptionalField(fields, 'slewing', trueOrFalse),
    teleport: readOptionalField(fields, 'teleport', oneOf(true)),
    crash: readOptionalField(fields, 'crash', oneOf('FLOW', 'CRASHED')),
    connected: readOptionalField(fields, 'connected', trueOrFalse),
    end: readOptionalField(fields, 'end', oneOf(true)),
  };
};
