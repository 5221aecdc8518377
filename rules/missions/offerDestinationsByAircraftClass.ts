/**
 * Chooses the destinations of a board's offers. Most of them suit the player's aircraft. The others can need aircraft of any
 * class.
 */
import { CRUISE_SPEED_FB } from '../fleet/ferry.ts';
import type { CatalogueAircraft } from '../records/aircraft.ts';
import type { Airport } from '../records/airports.ts';
import type { MissionAircraftClass } from '../records/mission.ts';
import { takePlaceNearTargetDistance } from './generation.ts';
import {
  CATEGORY_ALLOWED_TYPES,
  CATEGORY_DISTANCE,
  CATEGORY_ORDER,
  getNextCategory,
  isMissionDestinationAllowed,
  operableAirportTypes,
} from './missionAirportsByAircraftClass.ts';
import { missionMaxDistanceNm, pickGeneralMissionDistance } from './missionDistanceAndSearchArea.ts';

export type AirportForMissionOffer = Pick<Airport, 'icao' | 'type' | 'lat' | 'lon' | 'iso_country'>;

export interface Destination {
  readonly airport: AirportForMissionOffer;
  /** The distance in whole nautical miles. */
  readonly distNm: number;
}

export interface SelectedDestination {
  readonly destination: Destination;
  readonly missionClass: MissionAircraftClass;
  /** Whether the destination was chosen for the aircraft that the player has boarded. */
  readonly isOwn: boolean;
}

const shuffled = <Entry extends object>(entries: readonly Entry[], rng: () => number): Entry[] => {
  const result: Entry[] = [];
  entries.forEach((entry, index) => {
    const place = Math.floor(rng() * (index + 1));
    result.push(result[place] ?? entry);
    result[place] = entry;
  });
  return result;
};

const isOfClass = ({ airport, distNm }: Destination, missionClass: MissionAircraftClass): boolean => {
  const { min, max } = CATEGORY_DISTANCE[missionClass];
  return min <= distNm && distNm <= max && CATEGORY_ALLOWED_TYPES[missionClass].includes(airport.type);
};

/** Returns destinations in random order, each with the lowest mission class that can fly there. */
const selectAny = (destinations: readonly Destination[], count: number, rng: () => number): SelectedDestination[] => {
  const selected: SelectedDestination[] = [];
  for (const destination of shuffled(destinations, rng)) {
    if (selected.length >= count) break;
    const missionClass = CATEGORY_ORDER.find((one) => isOfClass(destination, one));
    if (missionClass) selected.push({ destination, missionClass, isOwn: false });
  }
  return selected;
};

/**
 * Chooses 70 % of the destinations for the aircraft that the player has boarded, and the others for any class. `slots`, the
 * number of destinations, can be a fraction.
 */
export const selectDestinationsForAircraft = (
  destinations: readonly Destination[],
  slots: number,
  { type, missionClass, hubIcao }: { type: CatalogueAircraft; missionClass: MissionAircraftClass; hubIcao: string | null },
  rng: () => number,
): SelectedDestination[] => {
  const { mission_dist_min_nm, range_nm, cruise_speed_kts, dist_profile } = type;
  const min = mission_dist_min_nm ?? CATEGORY_DISTANCE[missionClass].min;
  const max = range_nm === null ? CATEGORY_DISTANCE[missionClass].max : missionMaxDistanceNm(range_nm);
  const cruiseKts = cruise_speed_kts ?? CRUISE_SPEED_FB[missionClass] ?? 0;
  const airportTypes = operableAirportTypes(type.allowed_airport_types);
  const isSuitable = ({ airport, distNm }: Destination): boolean =>
    min <= distNm &&
    distNm <= max &&
    airportTypes.includes(airport.type) &&
    isMissionDestinationAllowed(missionClass, airport, hubIcao);

  let pool = shuffled(destinations.filter(isSuitable), rng);
  const drawOne = (): Destination | undefined => {
    if (mission_dist_min_nm === null || range_nm === null) return pool.pop();
    const target = pickGeneralMissionDistance(min, max, cruiseKts, dist_profile ?? 'medium', rng);
    return target === null ? undefined : takePlaceNearTargetDistance(pool, target);
  };
  const draw = (count: number): SelectedDestination[] => {
    const drawn: SelectedDestination[] = [];
    while (drawn.length < count) {
      const destination = drawOne();
      if (!destination) break;
      drawn.push({ destination, missionClass, isOwn: true });
    }
    return drawn;
  };

  const own = draw(Math.round(0.7 * slots));
  const taken = new Set(own.map(({ destination }) => destination));
  const rest = destinations.filter((destination) => !taken.has(destination));
  const others = selectAny(rest, Math.floor(slots - own.length), rng);
  for (const { destination } of others) taken.add(destination);
  pool = pool.filter((destination) => !taken.has(destination));
  return shuffled([...own, ...others, ...draw(slots - own.length - others.length)], rng);
};

/**
 * Chooses destinations for a player who has boarded no aircraft: most for `topClass`, some for the next higher class, and some
 * nearer ones for lower classes.
 */
export const selectDestinationsForClass = (
  destinations: readonly Destination[],
  slots: number,
  topClass: MissionAircraftClass,
  rng: () => number,
): SelectedDestination[] => {
  const nextClass = getNextCategory(topClass);
  const top = CATEGORY_DISTANCE[topClass];
  const topCount = Math.round(0.7 * slots);
  const nextCount = nextClass === topClass ? 0 : Math.round(0.25 * slots);
  const lowerCount = Math.max(0, Math.floor(slots - topCount - nextCount));

  const as = (missionClass: MissionAircraftClass) => (destination: Destination) => ({ destination, missionClass, isOwn: false });
  const topPool = shuffled(
    destinations.filter((destination) => isOfClass(destination, topClass)),
    rng,
  ).map(as(topClass));
  const nextPool = shuffled(
    destinations.filter((destination) => destination.distNm > top.max && isOfClass(destination, nextClass)),
    rng,
  ).map(as(nextClass));
  const lower = selectAny(
    destinations.filter(({ distNm }) => distNm < top.min),
    lowerCount,
    rng,
  );
  // If there are too few destinations for lower classes, more are chosen for `topClass`. Missing destinations for the next higher
  // class aren't replaced.
  const selected = [...topPool.slice(0, topCount + lowerCount - lower.length), ...nextPool.slice(0, nextCount), ...lower];
  return shuffled(selected, rng);
};
