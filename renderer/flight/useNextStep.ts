/** Tells the player what to do next for the flight. */
import { useSyncExternalStore } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCode.ts';
import { validatesFlightMovement } from '../../rules/flight/missionPhase.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { endAll } from '../endAll.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { fill, t } from '../texts/texts.ts';
import { useFlightScreen } from './flightScreen.ts';
import { isObstacle, type NextStep, nextStepOf } from './nextStep.ts';

const findNextStep = (): NextStep | null => {
  const flight = useMissionStore.getState();
  const screen = useFlightScreen.getState();
  const { flightData } = useSimConnectStore.getState();
  const { activeMission: mission } = flight;
  // The simulator reports arbitrary positions while the player is in its menus.
  const sample = flightData?.simStateAtReceipt === 0 ? null : flightData;
  return mission && nextStepOf({ mission, flight, screen, sample, player: usePlayerStore.getState() });
};

const stores = [useMissionStore, useFlightScreen, useSimConnectStore, usePlayerStore];

const subscribe = (listener: () => void): (() => void) => endAll(stores.map((store) => store.subscribe(listener)));

let last: NextStep | null = null;

/** Returns the same object as long as the hint stays the same, so that not every sample renders the page again. */
export const readNextStep = (): NextStep | null => {
  const step = findNextStep();
  if (JSON.stringify(step) !== JSON.stringify(last)) last = step;
  return last;
};

export const useNextStep = (): NextStep | null => useSyncExternalStore(subscribe, readNextStep);

/**
 * True when the aircraft's position doesn't show how far the flight has come, because the flight hasn't begun, or because the
 * aircraft has stopped where the flight isn't paid.
 */
export const useIsInVain = (): boolean => {
  const hasObstacle = isObstacle(useNextStep());
  const isMoving = useMissionStore(({ phase }) => validatesFlightMovement(phase));
  const isFlying = useSimConnectStore(({ flightData }) => flightData?.onGround === false);
  return hasObstacle && !(isMoving && isFlying);
};

export const tellStep = ({ textKey, values }: NextStep, { departure, arrival }: ActiveMission): string =>
  fill(t(textKey), { icao: msfsAirportCode(arrival), from: msfsAirportCode(departure), ...values });
