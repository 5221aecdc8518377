/** What it takes to be at another airport without flying there. */
import { calculateAircraftTravelCost, calculateRelocationCost } from '../fleet/ferry.ts';
import { isLeaseExpired } from '../fleet/lease.ts';
import { findContractObstacle, isCompetitivePreDeparture } from '../flight/flightState.ts';
import { distanceNm } from '../flight/greatCircle.ts';
import type { AircraftAiStatus, OwnedAircraftRow } from '../records/aircraft.ts';
import type { Position } from '../records/columns.ts';
import type { ActiveMission } from '../records/mission.ts';
import type { ServerMs } from '../times.ts';

export const journeyNm = (from: Position, to: Position): number => Math.round(distanceNm(from, to));

interface Journey {
  readonly distanceNm: number;
  /** Of the aircraft that comes along. Null: he goes alone. */
  readonly category: string | null;
  /** An aircraft of his stands there. */
  readonly isWayBack: boolean;
  readonly balance: number;
}

/** For whoever promises a journey, and for whoever books it. */
export const priceJourney = ({ distanceNm, category, isWayBack, balance }: Journey) => {
  const cost = category === null ? calculateRelocationCost(distanceNm) : calculateAircraftTravelCost(distanceNm, category);
  // He owes the way back to his aircraft when he can't pay it: without it he could never earn anything again.
  return { cost, isAffordable: balance >= cost || (category === null && isWayBack) };
};

type Companion = Pick<OwnedAircraftRow, 'parked_icao' | 'ai_status' | 'lease_due_at' | 'lease_renewal_pending'> & {
  readonly category: string;
};

/** It keeps its last place while it is away. */
const away: readonly AircraftAiStatus[] = ['TRANSIT', 'ON_MISSION_AI'];

interface TravelWish<Aircraft extends Companion> {
  readonly currentIcao: string;
  readonly icao: string;
  /** Missing while nobody knows where it lies. */
  readonly from: Position | null | undefined;
  readonly to: Position;
  readonly fleet: readonly Aircraft[];
  /** The player's own aircraft. */
  readonly assigned: Aircraft | undefined;
  /** He would like to take it along. */
  readonly isWithAircraft: boolean;
  readonly balance: number;
  readonly now: ServerMs;
}

/** The server reckons the price anew. */
export const quoteTravel = <Aircraft extends Companion>(wish: TravelWish<Aircraft>) => {
  const { currentIcao, icao, from, to, fleet, assigned, balance } = wish;
  const distanceNm = from ? journeyNm(from, to) : 0;
  // It comes along only from where the player is, and as long as its lease is paid.
  const isReady =
    assigned && assigned.ai_status !== 'MAINTENANCE' && !away.includes(assigned.ai_status) && !isLeaseExpired(assigned, wish.now);
  const companion = isReady && assigned.parked_icao === currentIcao ? assigned : null;
  const aircraft = wish.isWithAircraft ? companion : null;
  // Who has no seat may choose one anywhere.
  const isWayBack = (assigned ? [assigned] : fleet).some((one) => one.parked_icao === icao && !away.includes(one.ai_status));
  const price = priceJourney({ distanceNm, category: aircraft?.category ?? null, isWayBack, balance });
  return { isHere: icao === currentIcao, distanceNm, companion, aircraft, ...price };
};

type Claimable = Parameters<typeof findContractObstacle>[2][number] & Pick<OwnedAircraftRow, 'transit_to_icao'>;

/** What his claimed contract would lack if he went to its departure alone, or with this companion. Null also for any other journey. */
export const findObstacleThere = <Aircraft extends Claimable>(
  mission: ActiveMission | null,
  icao: string,
  fleet: readonly Aircraft[],
  companion: Aircraft | null,
) => {
  if (!mission || !isCompetitivePreDeparture(mission) || mission.departure !== icao) return null;
  // Some are on their way there by themselves.
  const placeOf = (one: Aircraft) => (one === companion ? icao : one.transit_to_icao || one.parked_icao);
  return findContractObstacle(
    mission,
    icao,
    fleet.map((one) => ({ ...one, parked_icao: placeOf(one) })),
  );
};
