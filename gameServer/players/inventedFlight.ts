/** Plans the flights of simulated players: along the shortest way, at the speed of the aircraft. */
import type { AirportQueries } from '../../reference/airports.ts';
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import { journeyNm } from '../../rules/airports/travel.ts';
import { createArc } from '../../rules/flight/greatCircle.ts';
import { calcReward } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { isMissionDistanceAllowed } from '../../rules/missions/missionDistanceAndSearchArea.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import type { LiveFlightDetails, LiveFlightRoute } from '../../rules/records/messagesAboutOtherPlayers.ts';
import { mediumAndLargeAirports } from '../contracts/newContract.ts';
import type { SimulatedPlayer } from '../sharedWorldState.ts';

export interface InventedFlight {
  readonly route: LiveFlightRoute;
  readonly from: Position;
  readonly to: Position;
  readonly aircraftName: string;
  readonly details: LiveFlightDetails;
  /** Both times are in milliseconds since the epoch. */
  readonly departedAt: number;
  readonly arrivesAt: number;
}

/** The categories of aircraft that a simulated player flies from each level on. */
const categoriesFrom = [
  [30, ['Airliner']],
  [18, ['Jet', 'Airliner']],
  [8, ['Multi Piston', 'Turboprop', 'Jet']],
  [1, ['Single Piston', 'Multi Piston']],
] as const;

const LONGEST_HOURS = 7;
/** Added to each flight, because an aircraft is slower in climb and descent than in cruise. */
const EXTRA_HOURS = 0.2;

type Place = ReturnType<AirportQueries['queryBounds']>[number];

/** Plans a flight with an aircraft that is chosen at random. Returns null when the aircraft has no destination in reach. */
export const inventFlight = (
  { aircraft, airports, employees }: ReferenceQueries,
  player: SimulatedPlayer,
  fromIcao: string,
  departedAt: number,
  rng: () => number,
): InventedFlight | null => {
  const pick = <Value>(values: readonly Value[]): Value | undefined => values[Math.floor(rng() * values.length)];
  const categories: readonly string[] = categoriesFrom.find(([level]) => player.level >= level)?.[1] ?? [];
  const type = pick(aircraft.getAll().filter(({ category }) => categories.includes(category)));
  const from = airports.getByIcao(fromIcao);
  if (!type || !from) return null;
  const speed = type.cruise_speed_kts || 120;
  const inReach = (place: Place): boolean => {
    const distance = journeyNm(from, place);
    return isMissionDistanceAllowed(distance, type.mission_dist_min_nm, type.range_nm) && distance <= speed * LONGEST_HOURS;
  };
  const isLarge = type.category === 'Jet' || type.category === 'Airliner';
  const to = pick(
    mediumAndLargeAirports(airports).filter((place) => (!isLarge || place.type === 'large_airport') && inReach(place)),
  );
  if (!to) return null;

  const distance = journeyNm(from, to);
  const mission_type = pick(type.max_pax ? (['PAX', 'PAX', 'Charter', 'Cargo'] as const) : (['Cargo'] as const)) ?? 'Cargo';
  const copilot = type.crew_required === 2 ? pick(employees.getAll('PILOT')) : undefined;
  return {
    route: { dep_icao: from.icao, arr_icao: to.icao },
    from: { lat: from.lat, lon: from.lon },
    to: { lat: to.lat, lon: to.lon },
    aircraftName: type.display_name,
    details: {
      source: rng() < 0.2 ? 'global' : 'general',
      captain_level: player.level,
      mission_type,
      listed_reward: calcReward(distance, mission_type, 1, 0.85, type.category, type.max_pax, type.cargo_capacity_kg),
      copilot: copilot
        ? {
            name: copilot.name,
            grade: copilot.grade,
            level: Math.max(1, player.level - 3),
            enhancement_tier: Math.floor(4 * rng()),
          }
        : null,
    },
    departedAt,
    arrivesAt: departedAt + (distance / speed + EXTRA_HOURS) * 3_600_000,
  };
};

const RADIANS = Math.PI / 180;

const headingTo = (from: Position, to: Position): number => {
  const eastwards = (to.lon - from.lon) * RADIANS;
  const [south, north] = [from.lat * RADIANS, to.lat * RADIANS];
  const east = Math.sin(eastwards) * Math.cos(north);
  const up = Math.cos(south) * Math.sin(north) - Math.sin(south) * Math.cos(north) * Math.cos(eastwards);
  return (Math.round((Math.atan2(east, up) / RADIANS + 360) * 10) % 3600) / 10;
};

/** Returns the share of the way that is flown after this share of the time: an aircraft is slower near both ends. */
const flownShare = (time: number): number => time - Math.sin(2 * Math.PI * time) / 16;

export const findFlightPosition = ({ from, to, departedAt, arrivesAt }: InventedFlight, now: number) => {
  const arc = createArc(from, to);
  const at = (time: number): Position => {
    const [lat, lon] = arc.pointAt(flownShare(Math.min(1, Math.max(0, time))));
    return { lat, lon };
  };
  const time = (now - departedAt) / (arrivesAt - departedAt);
  const here = at(Math.min(time, 0.999));
  return { latitude: here.lat, longitude: here.lon, heading: headingTo(here, at(Math.min(time, 0.999) + 0.001)) };
};
