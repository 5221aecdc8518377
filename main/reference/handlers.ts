/** Answers the page's requests for airports, aircraft types, people to hire and items. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';

/**
 * Passes each request on to the catalogue that answers it. The types of the arguments aren't
 * checked while the program runs, so the search for the nearest airport tests its own and answers
 * null if one doesn't fit. The random search turns its arguments, which come in a fixed order,
 * into named fields. `satisfies` checks channels and signatures but keeps the exact set of
 * channels in the result's type.
 */
export const createReferenceHandlers = (reference: ReferenceQueries) =>
  ({
    'airports:query-bounds': (bounds) => reference.airports.queryBounds(bounds),
    'airports:get-by-icaos': (icaos) => reference.airports.getByIcaos(icaos),
    'airports:get-by-icao': (icao) => reference.airports.getByIcao(icao),
    'airports:get-runway': (icao, ident) => reference.airports.getRunway(icao, ident),
    'airports:find-route': (query) => reference.airports.findRoute(query),
    'airports:find-nearest-of-type': (type, lat, lon) =>
      typeof type === 'string' && isFiniteNumber(lat) && isFiniteNumber(lon)
        ? reference.airports.findNearestOfType(type, lat, lon)
        : null,
    'airports:get-random-worldwide': (count, excludeIcao, maxNm, centerLat, centerLon, minNm, types) =>
      reference.airports.getRandomWorldwide({ count, excludeIcao, maxNm, centerLat, centerLon, minNm, types }),
    'aircraft:get-all': (filters) => reference.aircraft.getAll(filters),
    'aircraft:get-by-id': (aircraftId) => reference.aircraft.getById(aircraftId),
    'employees:get-all': (role) => reference.employees.getAll(role),
    'employees:get-by-id': (employeeId) => reference.employees.getById(employeeId),
    'items:get-all': () => reference.items.getAll(),
    'items:get-by-type': (type) => reference.items.getByType(type),
    'items:get-by-region': (regionCode) => reference.items.getByRegion(regionCode),
  }) satisfies Partial<PageCallHandlers>;

/**
 * Converts nothing: 12.5 passes, while the text "12.5", null, NaN and Infinity don't.
 */
const isFiniteNumber = (value: unknown): value is number => Number.isFinite(value);
