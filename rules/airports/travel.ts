/** What it takes to be at another airport without flying there. */
import { calculateAircraftTravelCost, calculateRelocationCost } from '../fleet/ferry.ts';
import { isLeaseExpired } from '../fleet/lease.ts';
import { haversineNm } from '../flight/greatCircle.ts';
import type { AircraftAiStatus, OwnedAircraftRow } from '../records/aircraft.ts';
import type { Position } from '../records/columns.ts';
import type { ServerMs } from '../times.ts';

type Companion = Pick<OwnedAircraftRow, 'parked_icao' | 'category' | 'ai_status' | 'lease_due_at' | 'lease_renewal_pending'>;

/** It keeps its last place while it is there. */
const elsewhere: readonly AircraftAiStatus[] = ['MAINTENANCE', 'TRANSIT', 'ON_MISSION_AI'];

interface TravelWish<Aircraft extends Companion> {
  readonly currentIcao: string;
  readonly icao: string;
  /** Missing while nobody knows where it lies. */
  readonly from: Position | null | undefined;
  readonly to: Position;
  /** The player's own aircraft. */
  readonly assigned: Aircraft | undefined;
  /** He would like to take it along. */
  readonly isWithAircraft: boolean;
  readonly balance: number;
  readonly now: ServerMs;
}

/** The server reckons the price anew. */
export const quoteTravel = <Aircraft extends Companion>(wish: TravelWish<Aircraft>) => {
  const { currentIcao, icao, from, to, assigned, balance } = wish;
  const distanceNm = from ? Math.round(haversineNm(from.lat, from.lon, to.lat, to.lon)) : 0;
  // It comes along only from where the player is, and as long as its lease is paid.
  const isReady = assigned && !elsewhere.includes(assigned.ai_status) && !isLeaseExpired(assigned, wish.now);
  const companion = isReady && assigned.parked_icao === currentIcao ? assigned : null;
  const aircraft = wish.isWithAircraft ? companion : null;
  const cost = aircraft ? calculateAircraftTravelCost(distanceNm, aircraft.category) : calculateRelocationCost(distanceNm);
  return { isHere: icao === currentIcao, distanceNm, companion, aircraft, cost, isAffordable: balance >= cost };
};
