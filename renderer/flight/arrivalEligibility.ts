import { useMissionStore } from '../state/missionStore.ts';
import { useFlightScreen } from './flightScreen.ts';

/** Whether the landed aircraft may be reported complete at this moment. */
export const hasCurrentArrivalCompletionEligibility = (): boolean => {
  const { activeMission, phase, startupRestorePending, aiProgressGate, landingDetection } = useMissionStore.getState();
  const { arrivalLandingEligible, isCompleting } = useFlightScreen.getState();
  return (
    activeMission !== null &&
    arrivalLandingEligible &&
    !isCompleting &&
    phase === 'APPROACHING_ARRIVAL' &&
    !startupRestorePending &&
    !aiProgressGate.blockedByInvalidResume &&
    !landingDetection.crashDetected
  );
};
