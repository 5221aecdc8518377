/** Computes what it costs the player to travel to another airport without flying there. */
import { calculateAircraftTravelCost, calculateRelocationCost } from '../fleet/ferry.ts';
import { isLeaseExpired } from '../fleet/lease.ts';
import { distanceNm } from '../flight/greatCircle.ts';
import { findContractStartObstacle, isCompetitivePreDeparture } from '../flight/restrictionsDuringMission.ts';
import type { AircraftAiStatus, OwnedAircraftRow } from '../records/aircraft.ts';
import type { Position } from '../records/columnTypes.ts';
import type { ActiveMission } from '../records/mission.ts';
import type { ServerMs } from '../times.ts';

export const journeyNm = (from: Position, to: Position): number => Math.round(distanceNm(from, to));

interface Journey {
  readonly distanceNm: number;
  /** The category of the aircraft that comes along. Null when the player travels alone. */
  readonly category: string | null;
  /** Whether an aircraft of the company is parked at the destination. */
  readonly isWayBack: boolean;
  readonly balance: number;
}

/** Computes what a journey costs. The page shows this price, and the local game server charges it. */
export const priceJourney = ({ distanceNm, category, isWayBack, balance }: Journey) => {
  const cost = category === null ? calculateRelocationCost(distanceNm) : calculateAircraftTravelCost(distanceNm, category);
  // The player is allowed to go into debt for the way to an aircraft. Otherwise a player without money could never fly again.
  // Any aircraft counts, because the one in which the player sits might be worn out, or its lease might be over.
  return { cost, isAffordable: balance >= cost || (category === null && isWayBack) };
};

type Companion = Pick<OwnedAircraftRow, 'parked_icao' | 'ai_status' | 'lease_due_at' | 'lease_renewal_pending'> & {
  readonly category: string;
};

/** While an aircraft has one of these states, `parked_icao` is only the last place where it was parked. */
const away: readonly AircraftAiStatus[] = ['TRANSIT', 'ON_MISSION_AI'];

interface TravelWish<Aircraft extends Companion> {
  readonly currentIcao: string;
  readonly icao: string;
  /** The position of `currentIcao`. Absent while it is unknown. */
  readonly from: Position | null | undefined;
  readonly to: Position;
  readonly fleet: readonly Aircraft[];
  /** The aircraft in which the player has the captain's seat. */
  readonly assigned: Aircraft | undefined;
  /** Whether the player wants to take the `assigned` aircraft along. */
  readonly isWithAircraft: boolean;
  readonly balance: number;
  readonly now: ServerMs;
}

/** Computes the price that the player sees before a journey. When the player travels, the server computes the price again. */
export const quoteTravel = <Aircraft extends Companion>(wish: TravelWish<Aircraft>) => {
  const { currentIcao, icao, from, to, fleet, assigned, balance } = wish;
  const distanceNm = from ? journeyNm(from, to) : 0;
  // The aircraft can only come along if it is where the player is, and if its lease is paid.
  const isReady =
    assigned && assigned.ai_status !== 'MAINTENANCE' && !away.includes(assigned.ai_status) && !isLeaseExpired(assigned, wish.now);
  const companion = isReady && assigned.parked_icao === currentIcao ? assigned : null;
  const aircraft = wish.isWithAircraft ? companion : null;
  const isWayBack = fleet.some((one) => one.parked_icao === icao && !away.includes(one.ai_status));
  const price = priceJourney({ distanceNm, category: aircraft?.category ?? null, isWayBack, balance });
  return { isHere: icao === currentIcao, distanceNm, companion, aircraft, ...price };
};

type Claimable = Parameters<typeof findContractStartObstacle>[2][number] & Pick<OwnedAircraftRow, 'transit_to_icao'>;

/**
 * Returns what would keep a claimed contract from starting after the player's journey to `icao`, such as a missing aircraft.
 * Returns null when nothing would, or when the contract doesn't start at `icao`. `companion` is the aircraft that comes along.
 */
export const predictContractStartObstacle = <Aircraft extends Claimable>(
  mission: ActiveMission | null,
  icao: string,
  fleet: readonly Aircraft[],
  companion: Aircraft | null,
) => {
  if (!mission || !isCompetitivePreDeparture(mission) || mission.departure !== icao) return null;
  // An aircraft that is on its way counts as already being at its destination.
  const placeOf = (one: Aircraft) => (one === companion ? icao : one.transit_to_icao || one.parked_icao);
  return findContractStartObstacle(
    mission,
    icao,
    fleet.map((one) => ({ ...one, parked_icao: placeOf(one) })),
  );
};
