/** What the page remembers of the flight that it watches. Never saved: after a restart only the stored record counts. */
import {
  isWithinAirport,
  radiusForAirportType,
  requiresGroundedStartupValidation,
  validatesFlightMovement,
} from '../../rules/flight/missionPhase.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { Position } from '../../rules/records/columns.ts';
import type { FlightValidation } from '../../rules/records/missionProgress.ts';
import type { ReceivedFlightData } from '../../rules/records/telemetry.ts';
import { useMissionStore } from '../state/missionStore.ts';

export interface TrackedFlight {
  /** Nothing counts any more until another mission begins. */
  hasFailed: boolean;
  /** The samples before the next one are missing. */
  isAfterGap: boolean;
  /** This page itself has seen a sample of the flight. */
  hasSeenFlight: boolean;
  /** The mission was under way when the program ended, and may not go on yet. */
  awaitsResume: boolean;
  /** The samples of this page until that is decided, in their order. */
  resumeSamples: ReceivedFlightData[];
  /** When the record was last saved, in milliseconds since the epoch. */
  savedAt: number;
  /** The simulator was paused: what moved meanwhile doesn't count. */
  wasPaused: boolean;
  /** The first sample after a pause only shows where the flight goes on. */
  skippedSample: ReceivedFlightData | null;
  /** The pause put the aircraft on the ground: it has to fly again before it can arrive. */
  mustFlyAgain: boolean;
  /** The last sample that was accepted was on the ground. */
  wasOnGround: boolean;
  /** The way since the stop of a round trip. */
  sinceStop: FlightValidation | null;
  hasLeftStop: boolean;
  isAskingToDepart: boolean;
}

export const trackFlight = (): TrackedFlight => {
  const { activeMission, phase, startupRestorePending, aiProgressGate } = useMissionStore.getState();
  const isUnderWay = validatesFlightMovement(phase) || requiresGroundedStartupValidation(phase);
  return {
    // Such a mission can't be completed any more: not even by flying it anew.
    hasFailed: aiProgressGate.blockedByInvalidResume,
    isAfterGap: true,
    hasSeenFlight: false,
    awaitsResume: startupRestorePending && activeMission !== null && isUnderWay,
    resumeSamples: [],
    savedAt: 0,
    wasPaused: false,
    skippedSample: null,
    mustFlyAgain: false,
    wasOnGround: false,
    sinceStop: null,
    hasLeftStop: false,
    isAskingToDepart: false,
  };
};

/** The mission that the program found in the save goes on. */
export const finishResume = (flight: TrackedFlight): void => {
  flight.awaitsResume = false;
  flight.resumeSamples = [];
  useMissionStore.getState().finishStartupRestoreValidation();
};

export const areaOf = (airport: Airport) => ({ ...airport, radiusNm: radiusForAirportType(airport.type) });

export const isAtAirport = (position: Position | null, airport: Pick<Airport, 'lat' | 'lon' | 'type'>): boolean =>
  position !== null && isWithinAirport(position.lat, position.lon, airport.lat, airport.lon, radiusForAirportType(airport.type));
