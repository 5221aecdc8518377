/**
 * Tells how far the player's flight has come, which events can still end it, and whether the player can report it to the server
 * now.
 */
import {
  type CurrentFlightState,
  canEventEndFlight,
  type FlightEndCause,
  type FlightStage,
  flightStageOf,
} from '../../rules/flight/flightStage.ts';
import { useMissionStore } from '../state/missionStore.ts';
import type { MissionState } from '../state/missionStoreTypes.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

/** Returns the flight's state in the form in which the save holds it, including changes that aren't saved yet. */
const recordOf = (store: MissionState): CurrentFlightState => {
  const { activeMission: mission, phase, settlementPrep, landingDetection, report, aiProgressGate } = store;
  const { postArrivalGraceGranted } = aiProgressGate;
  return { mission, phase, progress: { settlementPrep, landingDetection, report, postArrivalGraceGranted } };
};

export const currentFlightStage = (store: MissionState = useMissionStore.getState()): FlightStage =>
  flightStageOf(recordOf(store));

export const mayEndCurrentFlight = (event: FlightEndCause, store: MissionState = useMissionStore.getState()): boolean =>
  canEventEndFlight(event, recordOf(store));

/** Whether the simulator shows the landed aircraft at the destination, so that the flight can be reported. */
export const hasCurrentArrivalCompletionEligibility = (): boolean => {
  const { activeMission, phase, startupRestorePending, landingDetection } = useMissionStore.getState();
  const { arrivalLandingEligible, isCompleting } = useUnsavedFlightState.getState();
  return (
    activeMission !== null &&
    arrivalLandingEligible &&
    !isCompleting &&
    phase === 'APPROACHING_ARRIVAL' &&
    !startupRestorePending &&
    !landingDetection.crashDetected
  );
};
