/**
 * Holds the rules for the phases of a mission, such as how close to the airport the approach begins. Distances are measured to
 * the airport's reference point.
 */
import type { Airport, AirportType } from '../records/airports.ts';
import type { Position } from '../records/columnTypes.ts';
import type { ActiveMission, MissionPhase } from '../records/mission.ts';
import { haversineNm } from './greatCircle.ts';

/** An aircraft within this radius counts as being at the airport. */
const AIRPORT_RADIUS_NM: Readonly<Record<AirportType, number>> = {
  small_airport: 2,
  medium_airport: 3,
  large_airport: 5,
};

/** The approach begins at this distance from the arrival airport. */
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

export const isAtAirport = (position: Position | null, { lat, lon, type }: Pick<Airport, 'lat' | 'lon' | 'type'>): boolean =>
  position !== null && isWithinAirport(position.lat, position.lon, lat, lon, radiusForAirportType(type));

export const addBoundaryRadiusToAirport = (airport: Airport) => ({ ...airport, radiusNm: radiusForAirportType(airport.type) });

/** Whether each sample in this phase is checked for jumps of the aircraft. */
export const validatesFlightMovement = (phase: MissionPhase): boolean => phase === 'IN_FLIGHT' || phase === 'APPROACHING_ARRIVAL';

/** Whether the aircraft should be on the ground in this phase, and its movement isn't checked. */
export const requiresGroundedStartupValidation = (phase: MissionPhase): boolean =>
  phase === 'AT_DEPARTURE' || phase === 'INTER_STOP';

/** Whether this is the first leg of a round trip. Its landing is only a stopover, and doesn't complete the mission. */
export const isOnFirstLeg = (mission: Pick<ActiveMission, 'isRoundTrip' | 'leg'> | null): boolean =>
  mission?.isRoundTrip === true && mission.leg !== 2;
