/** Looks up what the mission names only by codes: its airports and its aircraft. */
import { shallow } from 'zustand/shallow';
import type { AircraftMatch } from '../../rules/records/aircraft.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { useMissionStore } from '../state/missionStore.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import { followSimulatorAircraft, useRecognisedSimulatorAircraft } from '../state/recogniseSimulatorAircraft.ts';
import { loadAircraftCatalogue, loadAirports, useAircraftCatalogue, useAirports } from '../state/referenceData.ts';
import { isAircraftMismatch } from './aircraftFitsMission.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

const RETRY_MS = 5000;

const findType = (aircraftId: string | undefined) =>
  useAircraftCatalogue.getState().types?.find(({ aircraft_id }) => aircraft_id === aircraftId) ?? null;

/**
 * Returns the company's aircraft with which the mission is flown. If an old save doesn't name it, returns one of the type that was
 * recognised in the simulator. Check rides are flown without the company's aircraft.
 */
export const findFlownOwnAircraft = (
  { isCheckRide, selectedAircraftId }: ActiveMission,
  recognised: Pick<AircraftMatch, 'aircraft_id'> | null,
): OwnedAircraft | undefined => {
  if (isCheckRide) return undefined;
  if (selectedAircraftId !== undefined) return findAircraft(selectedAircraftId);
  return usePlayerStore.getState().aircraft.find(({ aircraft_id }) => aircraft_id === recognised?.aircraft_id);
};

/**
 * Loads the mission's airports and the aircraft types, and starts to recognise the simulator's aircraft. The requests are repeated
 * until they are answered: without airports and aircraft types, the flight would never begin.
 */
export const createAirportAndAircraftLookups = () => {
  /** The mission on the screen. It stays there after it has failed, while the player is told why. */
  let shown: ActiveMission | null = null;
  const load = (): void => {
    const { activeMission } = useMissionStore.getState();
    if (activeMission) void loadAirports([activeMission.departure, activeMission.arrival]);
    void loadAircraftCatalogue();
  };
  load();
  followSimulatorAircraft();
  const timer = setInterval(load, RETRY_MS);

  return {
    /** Stores in `useUnsavedFlightState` what is known by now. */
    storeAnswers: (): void => {
      shown = useMissionStore.getState().activeMission ?? shown;
      if (!shown) return;
      const airports = useAirports.getState();
      const { result: recognised } = useRecognisedSimulatorAircraft.getState();
      const assigned = findAircraft(shown.selectedAircraftId);
      const before = useUnsavedFlightState.getState();
      const flight = {
        ...before,
        departure: airports[shown.departure] ?? null,
        arrival: airports[shown.arrival] ?? null,
        recognised,
        flownType: findType(recognised?.aircraft_id),
        requiredType: shown.isCheckRide ? null : findType(assigned?.aircraft_id),
      };
      const now = { ...flight, isAircraftMismatch: isAircraftMismatch(shown, flight) };
      if (!shallow(before, now)) useUnsavedFlightState.setState(now);
    },
    end: (): void => clearInterval(timer),
  };
};
