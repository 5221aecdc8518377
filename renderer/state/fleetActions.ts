/** What the player decides about an aircraft on his own. */
import type { AircraftEvent } from '../../rules/fleet/aircraftState.ts';
import { applyMovementProjection, refreshMovementProjection } from './movementProjection.ts';
import { usePlayerStore } from './playerStore.ts';
import { settle } from './settle.ts';

/** The main process decides and answers at once. Throws the code of its refusal, after the stores show what holds. */
export const transitionAircraftState = (id: number, event: AircraftEvent): void => {
  const { aircraft: fleet, aiCheckAnchorAt } = usePlayerStore.getState();
  const aircraft = fleet.find((each) => each.id === id);
  if (!aircraft) throw new Error('LOCAL_AIRCRAFT_NOT_FOUND');
  const { ai_status: expectedState, dispatch_countdown_until: expectedCountdown } = aircraft;
  const answer = window.v1API.applyLocalAircraftIntent({ id, event, expectedState, expectedCountdown, aiCheckAnchorAt });
  applyMovementProjection(answer.projection);
  if (!answer.ok) throw new Error(answer.code);
};

/** True when the aircraft stands there now. `etaIso`: the arrival that the player was shown. */
export const confirmTransitArrival = async (id: number, toIcao: string, etaIso: string | null): Promise<boolean> => {
  const notYet = () => false;
  return settle(window.v1API.transitArrive(id, toIcao, etaIso), {
    done: () => {
      refreshMovementProjection();
      const aircraft = usePlayerStore.getState().aircraft.find((each) => each.id === id);
      return aircraft?.transit_to_icao === null && aircraft.parked_icao === toIcao;
    },
    refused: notYet,
    unanswered: notYet,
  });
};
