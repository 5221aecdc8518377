/** Describes an airport as a simulator would, from the reference data. */
import { msfsAirportCode } from '../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportWithRunways, Runway } from '../rules/records/airports.ts';
import type {
  SimulatorAirport,
  SimulatorApproachProcedure,
  SimulatorRunway,
  SimulatorRunwayEnd,
} from '../rules/records/simulatorMessages.ts';
import { nameRunways, type RunwayEndName } from './flight/runwayNames.ts';

const METERS_PER_FOOT = 0.3048;

/**
 * The transition altitudes in feet, by country. In all other countries, each airport has its own transition altitude, which the
 * data lacks.
 */
const transitionAltitudes: Readonly<Record<string, number>> = { US: 18_000, CA: 18_000, KR: 14_000, JP: 14_000 };

/** From this length on, a runway with lights also has approach lights and instrument approaches. */
const INSTRUMENT_RUNWAY_FT = 5000;

/**
 * A missing length counts as 0, so a runway of unknown length doesn't qualify, while one of
 * exactly 5000 ft with lights does.
 */
const isInstrumentRunway = ({ length_ft, lighted }: Runway): boolean => lighted === 1 && (length_ft ?? 0) >= INSTRUMENT_RUNWAY_FT;

/**
 * A lighted runway of 6000 ft gets "PAPI 4" and approach lights, one of 3000 ft gets "PAPI 2" and
 * no `approachLights` key at all, because spreading `false` adds nothing.
 */
const describeEnd = ({ number, designator }: RunwayEndName, runway: Runway, isLarge: boolean): SimulatorRunwayEnd => ({
  number: String(number),
  designator,
  vasi: runway.lighted === 1 ? `PAPI ${isInstrumentRunway(runway) ? 4 : 2}` : 'None',
  ...(isInstrumentRunway(runway) && { approachLights: isLarge ? 'ALSF-2' : 'MALSR' }),
});

export const describeAirportLikeSimulator = (airport: AirportWithRunways): SimulatorAirport => {
  const { icao, name, municipality, iso_region, iso_country, type, elevation_ft } = airport;
  const isLarge = type === 'large_airport';
  // Undefined for a country outside the table, which becomes null in the result. For US, 18,000 ft
  // gives 5486.4 m.
  const transitionFt = transitionAltitudes[iso_country];
  // Each runway carries its reference record as `source`, because the choice of approaches below
  // needs the length in feet and the lights. All runways get the airport's elevation, or 0 if it
  // is missing.
  const runways = nameRunways(airport.runways).map(({ runway, ...ends }): SimulatorRunway & { readonly source: Runway } => ({
    source: runway,
    primary: describeEnd(ends.primary, runway, isLarge),
    secondary: describeEnd(ends.secondary, runway, isLarge),
    lengthMeters: (runway.length_ft ?? 0) * METERS_PER_FOOT,
    surface: runway.surface ?? 'Unknown',
    elevationMeters: (elevation_ft ?? 0) * METERS_PER_FOOT,
    edgeLights: runway.lighted === 1 ? 'Medium' : 'None',
    centerlineLights: isLarge && isInstrumentRunway(runway) ? 'High' : 'None',
  }));
  // `source` is taken out of the runways here, so that the result holds only the simulator's own
  // fields. Both ends of an instrument runway get approaches, so one such runway yields four.
  return {
    icao: msfsAirportCode(icao),
    name,
    cityState: municipality,
    region: iso_region,
    country: iso_country,
    hasAirport: true,
    hasRunway: runways.length > 0,
    hasLandableRunwayEnd: runways.length > 0,
    transitionAltitudeMeters: transitionFt === undefined ? null : transitionFt * METERS_PER_FOOT,
    transitionLevelMeters: null,
    runways: runways.map(({ source: _, ...runway }) => runway),
    approaches: runways
      .filter(({ source }) => isInstrumentRunway(source))
      .flatMap(({ primary, secondary }) => [primary, secondary].flatMap(approachesTo)),
  };
};

/**
 * Number and designator are copied from the runway end, so that each approach matches its runway.
 */
const approachesTo = ({ number, designator }: SimulatorRunwayEnd): SimulatorApproachProcedure[] =>
  ['ILS', 'RNAV'].map((type) => ({ type, runwayNumber: number, runwayDesignator: designator }));
