/** The four classes of missions, which aircraft belong to them, and where each class can land. */
import type { CatalogueAircraft, OwnedAircraftRow } from '../records/aircraft.ts';
import type { MissionAircraftClass } from '../records/mission.ts';

/** The classes of missions, lowest first. */
export const CATEGORY_ORDER = ['Single', 'Multi', 'Jet', 'Airliner'] as const satisfies readonly MissionAircraftClass[];

/** The shortest and the longest mission of each class in nautical miles, for aircraft without limits of their own. */
export const CATEGORY_DISTANCE: Readonly<Record<MissionAircraftClass, { readonly min: number; readonly max: number }>> = {
  Single: { min: 50, max: 600 },
  Multi: { min: 100, max: 1000 },
  Jet: { min: 300, max: 2000 },
  Airliner: { min: 500, max: 5000 },
};

export const CATEGORY_ALLOWED_TYPES: Readonly<Record<MissionAircraftClass, readonly string[]>> = {
  Single: ['small_airport', 'medium_airport'],
  Multi: ['small_airport', 'medium_airport', 'large_airport'],
  Jet: ['medium_airport', 'large_airport'],
  Airliner: ['large_airport'],
};

/** The zoom level at which the airports for each class are queried. Below a zoom of 8, the query leaves out small airports. */
export const CATEGORY_ZOOM: Readonly<Record<MissionAircraftClass, number>> = { Single: 8, Multi: 8, Jet: 7, Airliner: 7 };

/** Returns the mission class for a category of the catalogue. A mission class is returned unchanged. */
export const getAircraftCategory = (category: string | null | undefined, engineCount?: number | null): MissionAircraftClass => {
  if (category === 'Airliner' || category === 'Jet') return category;
  if (category === 'Turboprop') return (engineCount ?? 1) === 1 ? 'Single' : 'Multi';
  return category === 'Multi Piston' || category === 'Multi' ? 'Multi' : 'Single';
};

type TypeRow = Pick<CatalogueAircraft, 'aircraft_id' | 'category' | 'engine_count'>;

/**
 * Returns the mission class of an aircraft. If the catalogue lacks the aircraft's model, the class comes from `type`, an old
 * field of the aircraft.
 */
export const missionClassOfAircraft = (
  aircraft: Pick<OwnedAircraftRow, 'aircraft_id' | 'type'>,
  catalogue: readonly TypeRow[],
): MissionAircraftClass => {
  const row = catalogue.find(({ aircraft_id }) => aircraft_id === aircraft.aircraft_id);
  return row ? getAircraftCategory(row.category, row.engine_count) : getAircraftCategory(aircraft.type);
};

export const getTopCategory = (
  fleet: readonly Pick<OwnedAircraftRow, 'aircraft_id' | 'type'>[],
  catalogue: readonly TypeRow[],
): MissionAircraftClass => {
  const classes = new Set(fleet.map((aircraft) => missionClassOfAircraft(aircraft, catalogue)));
  return CATEGORY_ORDER.findLast((missionClass) => classes.has(missionClass)) ?? 'Single';
};

export const getNextCategory = (missionClass: MissionAircraftClass): MissionAircraftClass =>
  CATEGORY_ORDER[CATEGORY_ORDER.indexOf(missionClass) + 1] ?? missionClass;

const airportSizes = ['small', 'medium', 'large'] as const;
type AirportSize = (typeof airportSizes)[number];

const isAirportSize = (text: string): text is AirportSize => airportSizes.some((size) => size === text);

/** Reads a list of airport sizes, such as "small,medium". Returns null when the list is missing, or holds anything else. */
const parseAllowedAirportTypes = (csv: string | null | undefined): readonly AirportSize[] | null => {
  if (typeof csv !== 'string' || !csv.trim()) return null;
  const entries = csv.split(',').map((entry) => entry.trim());
  return entries.every(isAirportSize) ? entries : null;
};

/** Returns the types of airports that an aircraft can use, or no types when its list can't be read. */
export const operableAirportTypes = (csv: string | null | undefined): readonly string[] =>
  (parseAllowedAirportTypes(csv) ?? []).map((size) => `${size}_airport`);

export const canOperateAtAirport = (csv: string | null | undefined, airportType: string): boolean =>
  operableAirportTypes(csv).includes(airportType);

export const minAllowedAirportType = (csv: string | null | undefined): AirportSize | null => {
  const allowed = parseAllowedAirportTypes(csv);
  return airportSizes.find((size) => allowed?.includes(size)) ?? null;
};

/**
 * Whether a mission of this class can lead to the airport. The lowest class lands at a large airport only if this airport is the
 * hub.
 */
export const isMissionDestinationAllowed = (
  missionClass: MissionAircraftClass,
  arrival: { readonly icao: string; readonly type: string },
  hubIcao: string | null,
): boolean =>
  missionClass !== 'Single' ||
  arrival.type === 'small_airport' ||
  arrival.type === 'medium_airport' ||
  (arrival.type === 'large_airport' && arrival.icao === hubIcao);

export const missionCandidateQueryZoom = (allowedTypes: string | null | undefined, fallbackZoom: number): number => {
  if (!allowedTypes) return fallbackZoom;
  return allowedTypes.split(',').some((entry) => entry.trim() === 'small') ? 8 : 7;
};
