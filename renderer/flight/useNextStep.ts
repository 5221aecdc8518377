/** What the player reads of his flight at this moment. */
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
  // In its menus the simulator puts the aircraft anywhere.
  const sample = flightData?.simStateAtReceipt === 0 ? null : flightData;
  return mission && nextStepOf({ mission, flight, screen, sample, player: usePlayerStore.getState() });
};

const stores = [useMissionStore, useFlightScreen, useSimConnectStore, usePlayerStore];

const subscribe = (listener: () => void): (() => void) => endAll(stores.map((store) => store.subscribe(listener)));

let last: NextStep | null = null;

/** The same object as long as it says the same: samples come up to fifty times a second. */
export const readNextStep = (): NextStep | null => {
  const step = findNextStep();
  if (JSON.stringify(step) !== JSON.stringify(last)) last = step;
  return last;
};

export const useNextStep = (): NextStep | null => useSyncExternalStore(subscribe, readNextStep);

/** Where the aircraft is says nothing of how far the flight is: it hasn't begun, or stands somewhere for nothing. */
export const useIsInVain = (): boolean => {
  const hasObstacle = isObstacle(useNextStep());
  const isMoving = useMissionStore(({ phase }) => validatesFlightMovement(phase));
  const isFlying = useSimConnectStore(({ flightData }) => flightData?.onGround === false);
  return hasObstacle && !(isMoving && isFlying);
};

export const tellStep = ({ textKey, values }: NextStep, { departure, arrival }: ActiveMission): string =>
  fill(t(textKey), { icao: msfsAirportCode(arrival), from: msfsAirportCode(departure), ...values });
