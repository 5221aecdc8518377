/** Begins the way back of a round trip, a moment after the first leg is done. */
import type { FlightValidation } from '../../rules/records/missionProgress.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { currentLandingGrade } from './landingGrades.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

/** How long the player sees that the first leg is done. */
const LEG_2_DELAY_MS = 1500;

export const createSecondLegStarter = () => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return {
    cancel: (): void => clearTimeout(timer),
    start: (entering: FlightValidation): void => {
      const grade = currentLandingGrade();
      const token = useMissionStore.getState().activeMission?.token;
      useUnsavedFlightState.setState({ leg1Done: true });
      clearTimeout(timer);
      timer = setTimeout(() => {
        const { activeMission, landingDetection, changeProgress, setCanComplete, startLeg2 } = useMissionStore.getState();
        if (!activeMission || activeMission.token !== token || landingDetection.crashDetected) return;
        setCanComplete(false);
        changeProgress('landingDetection', { flightStartAt: null });
        startLeg2(grade, entering);
      }, LEG_2_DELAY_MS);
    },
  };
};
