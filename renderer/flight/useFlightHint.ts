/** Tells the player what to do next for the flight. */
import { useSyncExternalStore } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { validatesFlightMovement } from '../../rules/flight/rulesByMissionPhase.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { combineCleanups } from '../combineCleanups.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { fill, t } from '../texts/texts.ts';
import { type FlightHint, findFlightHint, isPayObstacle } from './flightHint.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

const findCurrentHint = (): FlightHint | null => {
  const flight = useMissionStore.getState();
  const screen = useUnsavedFlightState.getState();
  const { flightData } = useSimConnectStore.getState();
  const { activeMission: mission } = flight;
  // The simulator reports arbitrary positions while the player is in its menus.
  const sample = flightData?.simStateAtReceipt === 0 ? null : flightData;
  return mission && findFlightHint({ mission, flight, screen, sample, player: usePlayerStore.getState() });
};

const stores = [useMissionStore, useUnsavedFlightState, useSimConnectStore, usePlayerStore];

const subscribe = (listener: () => void): (() => void) => combineCleanups(stores.map((store) => store.subscribe(listener)));

let last: FlightHint | null = null;

/** Returns the same object as long as the hint stays the same, so that not every sample renders the page again. */
export const readFlightHint = (): FlightHint | null => {
  const hint = findCurrentHint();
  if (JSON.stringify(hint) !== JSON.stringify(last)) last = hint;
  return last;
};

export const useFlightHint = (): FlightHint | null => useSyncExternalStore(subscribe, readFlightHint);

/**
 * True when the aircraft's position doesn't show how far the flight has come, because the flight hasn't begun, or because the
 * aircraft has stopped where the flight isn't paid.
 */
export const useIsRemainingDistanceUnknown = (): boolean => {
  const hasObstacle = isPayObstacle(useFlightHint());
  const isMoving = useMissionStore(({ phase }) => validatesFlightMovement(phase));
  const isFlying = useSimConnectStore(({ flightData }) => flightData?.onGround === false);
  return hasObstacle && !(isMoving && isFlying);
};

export const formatFlightHint = ({ textKey, values }: FlightHint, { departure, arrival }: ActiveMission): string =>
  fill(t(textKey), { icao: msfsAirportCode(arrival), from: msfsAirportCode(departure), ...values });
