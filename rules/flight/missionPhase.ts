/** Where an aircraft must be for a phase of the mission to begin. Distances to the airport's reference point. */
import type { AirportType } from '../records/airports.ts';
import type { ActiveMission, MissionPhase } from '../records/mission.ts';
import { haversineNm } from './greatCircle.ts';

/** Within it an aircraft counts as at the airport. */
const AIRPORT_RADIUS_NM: Readonly<Record<AirportType, number>> = {
  small_airport: 2,
  medium_airport: 3,
  large_airport: 5,
};

/** Within it, the limit included, the approach has begun. */
export const APPROACH_RADIUS_NM = 30;

export const radiusForAirportType = (type: string | null | undefined): number =>
  (AIRPORT_RADIUS_NM as Partial<Record<string, number>>)[type ?? ''] ?? AIRPORT_RADIUS_NM.small_airport;

export const isWithinAirport = (
  aircraftLat: number,
  aircraftLon: number,
  airportLat: number,
  airportLon: number,
  radiusNm: number = AIRPORT_RADIUS_NM.small_airport,
): boolean => haversineNm(aircraftLat, aircraftLon, airportLat, airportLon) <= radiusNm;

/** In these phases every sample is checked for a possible movement. */
export const validatesFlightMovement = (phase: MissionPhase): boolean => phase === 'IN_FLIGHT' || phase === 'APPROACHING_ARRIVAL';

/** A mission restored in one of these needs the aircraft on the ground. */
export const requiresGroundedStartupValidation = (phase: MissionPhase): boolean =>
  phase === 'AT_DEPARTURE' || phase === 'INTER_STOP';

/** Of a round trip: its end is a stop, and no arrival. */
export const isOnFirstLeg = (mission: Pick<ActiveMission, 'isRoundTrip' | 'leg'> | null): boolean =>
  mission?.isRoundTrip === true && mission.leg !== 2;
