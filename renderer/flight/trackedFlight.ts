/**
 * Holds what the page remembers of the flight that it follows. This is never saved: after a restart only the record in the save
 * counts.
 */
import {
  isWithinAirport,
  radiusForAirportType,
  requiresGroundedStartupValidation,
  validatesFlightMovement,
} from '../../rules/flight/rulesByMissionPhase.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import type { FlightValidation } from '../../rules/records/missionProgress.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { useMissionStore } from '../state/missionStore.ts';

export interface TrackedFlight {
  /** True when the flight no longer counts, until another mission begins. */
  hasFailed: boolean;
  /** True when the aircraft may have moved unseen: before the flight is first checked, and after a gap in the telemetry. */
  isAfterGap: boolean;
  /** True when a sample of the flight has come since the page was loaded. */
  hasSeenFlight: boolean;
  /** True after a restart during a mission, until `finishCheckAfterRestart` is called. */
  awaitsResume: boolean;
  /** The samples that have come while `awaitsResume` is true, in their order. */
  resumeSamples: ReceivedFlightData[];
  /** When the flight's record was last saved, in milliseconds since the epoch. */
  savedAt: number;
  /** True from a pause or a forgiven jump until the next usable sample, because the movement in between doesn't count. */
  wasPaused: boolean;
  /** The first sample after a pause. It isn't judged, and only shows where the flight goes on. */
  skippedSample: ReceivedFlightData | null;
  /** True when the aircraft was put on the ground during a pause. It then has to fly again before it can arrive. */
  mustFlyAgain: boolean;
  /** How near the aircraft had flown to its destination before it jumped back, in nautical miles. */
  nearestNm: number;
  /** Whether the aircraft was on the ground in the last accepted sample. */
  wasOnGround: boolean;
  /** The flight's record since the end of a round trip's first leg. Null until the aircraft has been seen after this leg. */
  sinceStop: FlightValidation | null;
  hasLeftStop: boolean;
  isAskingToDepart: boolean;
}

export const createTrackedFlight = (): TrackedFlight => {
  const { activeMission, phase, startupRestorePending, aiProgressGate } = useMissionStore.getState();
  const isUnderWay = validatesFlightMovement(phase) || requiresGroundedStartupValidation(phase);
  return {
    // If the aircraft was at an impossible position after a restart, the mission can't be completed any more, not even by flying
    // it again.
    hasFailed: aiProgressGate.blockedByInvalidResume,
    isAfterGap: true,
    hasSeenFlight: false,
    awaitsResume: startupRestorePending && activeMission !== null && isUnderWay,
    resumeSamples: [],
    savedAt: 0,
    wasPaused: false,
    skippedSample: null,
    mustFlyAgain: false,
    nearestNm: Number.POSITIVE_INFINITY,
    wasOnGround: false,
    sinceStop: null,
    hasLeftStop: false,
    isAskingToDepart: false,
  };
};

/** To be called when the aircraft's position has been checked after a restart, whatever the check has shown. */
export const finishCheckAfterRestart = (flight: TrackedFlight): void => {
  flight.awaitsResume = false;
  flight.resumeSamples = [];
  useMissionStore.getState().finishStartupRestoreValidation();
};

export const addBoundaryRadiusToAirport = (airport: Airport) => ({ ...airport, radiusNm: radiusForAirportType(airport.type) });

export const isAtAirport = (position: Position | null, airport: Pick<Airport, 'lat' | 'lon' | 'type'>): boolean =>
  position !== null && isWithinAirport(position.lat, position.lon, airport.lat, airport.lon, radiusForAirportType(airport.type));
