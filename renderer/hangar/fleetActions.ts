/** Changes the state of an aircraft when the player decides it, or when the aircraft arrives. */
import type { AircraftEvent } from '../../rules/fleet/aircraftStateAndDispatchChecks.ts';
import {
  applyAircraftEventWithoutServer,
  isAircraftUnknownToServer,
  landAircraftWithoutServer,
} from '../state/aircraftUnknownToServer.ts';
import { applyMovementProjection, refreshMovementProjection } from '../state/movementProjection.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import { settle } from '../state/settle.ts';

/**
 * Changes the aircraft's state. If the change is refused, the stores get the aircraft's real state, and this function throws an
 * error with the code of the refusal.
 */
export const transitionAircraftState = (id: number, event: AircraftEvent): void => {
  const aircraft = findAircraft(id);
  if (!aircraft) throw new Error('LOCAL_AIRCRAFT_NOT_FOUND');
  if (isAircraftUnknownToServer(aircraft)) applyAircraftEventWithoutServer(aircraft, event);
  else askMainProcess(aircraft, event);
};

/** Asks the main process to change the aircraft's state. The call is synchronous, so the page waits for the answer. */
const askMainProcess = (aircraft: OwnedAircraft, event: AircraftEvent): void => {
  const { id, ai_status: expectedState, dispatch_countdown_until: expectedCountdown } = aircraft;
  const { aiCheckAnchorAt } = usePlayerStore.getState();
  const answer = window.v1API.applyLocalAircraftIntent({ id, event, expectedState, expectedCountdown, aiCheckAnchorAt });
  applyMovementProjection(answer.projection);
  if (!answer.ok) throw new Error(answer.code);
};

/**
 * Reports a flight's arrival, and returns true when the aircraft is at `toIcao` now. `etaIso` is the arrival time that the player
 * was shown.
 */
export const confirmTransitArrival = async (id: number, toIcao: string, etaIso: string | null): Promise<boolean> => {
  const known = findAircraft(id);
  if (known && isAircraftUnknownToServer(known)) {
    landAircraftWithoutServer(known, toIcao);
    return true;
  }
  const notYet = () => false;
  return settle(window.v1API.transitArrive(id, toIcao, etaIso), {
    done: () => {
      refreshMovementProjection();
      const aircraft = findAircraft(id);
      return aircraft?.transit_to_icao === null && aircraft.parked_icao === toIcao;
    },
    refused: notYet,
    unanswered: notYet,
  });
};
