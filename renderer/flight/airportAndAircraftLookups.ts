/** Looks up what the mission names only by codes: its airports and its aircraft. */
import type { AircraftMatch } from '../../rules/records/aircraft.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { useMissionStore } from '../state/missionStore.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import { followSimulatorAircraft, useRecognisedSimulatorAircraft } from '../state/recogniseSimulatorAircraft.ts';
import { loadAircraftCatalogue, loadAirports, useAircraftCatalogue, useAirports } from '../state/referenceData.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { isAircraftMismatch } from './aircraftFitsMission.ts';
import type { StoreChangeReaction } from './rerunOnStoreChanges.ts';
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

export const createAirportAndAircraftLookups = (): readonly StoreChangeReaction[] => {
  /** The mission on the screen. It stays there after it has failed, while the player is told why. */
  let shown: ActiveMission | null = null;
  return [
    {
      watch: () => {
        const { departure, arrival } = useMissionStore.getState().activeMission ?? {};
        return [departure, arrival];
      },
      run: () => {
        const { activeMission } = useMissionStore.getState();
        if (!activeMission) return undefined;
        const codes = [activeMission.departure, activeMission.arrival];
        const load = () => {
          void loadAirports(codes);
          void loadAircraftCatalogue();
        };
        load();
        followSimulatorAircraft();
        // The requests are repeated until they are answered: without airports and aircraft types, the flight would never begin.
        const timer = setInterval(() => {
          const known = useAirports.getState();
          if (codes.every((code) => known[code] !== undefined) && useAircraftCatalogue.getState().types) clearInterval(timer);
          else load();
        }, RETRY_MS);
        return () => clearInterval(timer);
      },
    },
    {
      watch: () => [
        useMissionStore.getState().activeMission,
        useAirports.getState(),
        useAircraftCatalogue.getState(),
        useRecognisedSimulatorAircraft.getState(),
        usePlayerStore.getState().aircraft,
        useSimConnectStore.getState().simConnected,
      ],
      run: () => {
        shown = useMissionStore.getState().activeMission ?? shown;
        if (!shown) return;
        const mission = shown;
        const airports = useAirports.getState();
        const { result: recognised } = useRecognisedSimulatorAircraft.getState();
        const assigned = findAircraft(mission.selectedAircraftId);
        useUnsavedFlightState.setState({
          departure: airports[mission.departure] ?? null,
          arrival: airports[mission.arrival] ?? null,
          recognised,
          flownType: findType(recognised?.aircraft_id),
          requiredType: mission.isCheckRide ? null : findType(assigned?.aircraft_id),
        });
        useUnsavedFlightState.setState((flight) => ({ isAircraftMismatch: isAircraftMismatch(mission, flight) }));
      },
    },
  ];
};

/**
 * The stores that `createAirportAndAircraftLookups` reads. `startFlightSession` watches them, so that the lookups run again after
 * each change.
 */
export const storesReadByLookups = [useAirports, useAircraftCatalogue, useRecognisedSimulatorAircraft];
