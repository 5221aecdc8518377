/** The flight that this page follows: how far it is, what may still end it, and whether it can be reported at this moment. */
import {
  type FlightEvent,
  type FlightRecord,
  type FlightStage,
  flightStageOf,
  mayEndFlight,
} from '../../rules/flight/flightStage.ts';
import type { MissionState } from '../state/missionState.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { useFlightScreen } from './flightScreen.ts';

/** As the save holds it, or will in a moment. */
const recordOf = (store: MissionState): FlightRecord => {
  const { activeMission: mission, phase, settlementPrep, landingDetection, report, aiProgressGate } = store;
  const { postArrivalGraceGranted } = aiProgressGate;
  return { mission, phase, progress: { settlementPrep, landingDetection, report, postArrivalGraceGranted } };
};

export const currentStage = (store: MissionState = useMissionStore.getState()): FlightStage => flightStageOf(recordOf(store));

export const mayEnd = (event: FlightEvent, store: MissionState = useMissionStore.getState()): boolean =>
  mayEndFlight(event, recordOf(store));

/** The simulator shows the landed aircraft at the arrival. */
export const hasCurrentArrivalCompletionEligibility = (): boolean => {
  const { activeMission, phase, startupRestorePending, landingDetection } = useMissionStore.getState();
  const { arrivalLandingEligible, isCompleting } = useFlightScreen.getState();
  return (
    activeMission !== null &&
    arrivalLandingEligible &&
    !isCompleting &&
    phase === 'APPROACHING_ARRIVAL' &&
    !startupRestorePending &&
    !landingDetection.crashDetected
  );
};
