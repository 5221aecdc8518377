/** Runs the steps of `startFlightSession` whenever a sample has come, or anything else has changed that they depend on. */
import { combineCleanups } from '../combineCleanups.ts';
import { useServerMaintenanceFreeze } from '../flight/freezeFlightOnServerShutdown.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { settlementPrepPhase } from '../state/missionStorePayActions.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useRecognisedSimulatorAircraft } from '../state/recogniseSimulatorAircraft.ts';
import { useAircraftCatalogue, useAirports } from '../state/referenceData.ts';
import { flightConnectionHealth, useAuthorityStore, useServerAvailabilityStore } from '../state/serverAndSimulatorStatus.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';

const stores = [
  useMissionStore,
  useSimConnectStore,
  useUnsavedFlightState,
  useServerMaintenanceFreeze,
  usePlayerStore,
  useAuthorityStore,
  useServerAvailabilityStore,
  useAirports,
  useAircraftCatalogue,
  useRecognisedSimulatorAircraft,
];

/**
 * Returns the values whose change makes the steps run again. With each sample, the steps also store much else, for example how far
 * the aircraft has flown. This isn't part of the list, because the steps would otherwise never end.
 */
const readSituation = (): readonly unknown[] => {
  const { activeMission, phase, canComplete, settlementPrep } = useMissionStore.getState();
  const { arrivalLandingEligible, isCompleting, openWish } = useUnsavedFlightState.getState();
  const link = useSimConnectStore.getState();
  return [
    link,
    // This also changes when no sample comes for some seconds.
    flightConnectionHealth(link),
    activeMission,
    phase,
    canComplete,
    settlementPrepPhase(settlementPrep),
    arrivalLandingEligible,
    isCompleting,
    openWish?.kind,
    usePlayerStore.getState().aircraft,
    useServerMaintenanceFreeze.getState().isFrozen,
    useAuthorityStore.getState().status.phase,
    useServerAvailabilityStore.getState().availability.status,
    useAirports.getState(),
    useAircraftCatalogue.getState(),
    useRecognisedSimulatorAircraft.getState(),
  ];
};

/** The steps usually need two rounds until nothing changes any more. */
const MAX_ROUNDS = 20;

/** Runs all steps in their order, now and after each change of the situation. Returns the function that stops this. */
export const runAfterEachChange = (steps: readonly (() => void)[]): (() => void) => {
  let seen: readonly unknown[] = [];
  /** Whether the situation has changed since the last call. */
  const hasChanged = (): boolean => {
    const before = seen;
    seen = readSituation();
    return seen.some((value, index) => value !== before[index]);
  };
  let isRunning = false;
  const run = (): void => {
    // If a step changes the situation, the steps after it see this at once, and the loop runs all steps again.
    if (isRunning) return;
    isRunning = true;
    for (let round = 1; hasChanged(); round += 1) {
      if (round > MAX_ROUNDS) {
        // Without this limit, the page would hang, and the player would lose the flight.
        console.error('[flight] A step stores a new value each time it runs');
        break;
      }
      for (const step of steps) {
        try {
          step();
        } catch (error) {
          // If a step fails, the others must go on. Otherwise the player would lose the flight.
          console.error('[flight]', error);
        }
      }
    }
    isRunning = false;
  };
  run();
  return combineCleanups(stores.map((store) => store.subscribe(run)));
};
