/** Begins the way back of a round trip, a moment after the first leg is done. */
import type { TrackedFlight } from '../../rules/flight/flightJudge.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { currentLandingGrade } from './landingGrades.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

/** How long the player sees that the first leg is done. */
const LEG_2_DELAY_MS = 1500;

/** `onStart` is called just before the way back begins. */
export const createSecondLegStarter = (onStart: () => void) => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return {
    end: (): void => clearTimeout(timer),
    start: ({ sinceStop }: TrackedFlight): void => {
      if (!sinceStop || useUnsavedFlightState.getState().leg1Done) return;
      const grade = currentLandingGrade();
      const token = useMissionStore.getState().activeMission?.token;
      useUnsavedFlightState.setState({ leg1Done: true });
      timer = setTimeout(() => {
        const { activeMission, landingDetection, changeProgress, setCanComplete, startLeg2 } = useMissionStore.getState();
        if (!activeMission || activeMission.token !== token || landingDetection.crashDetected) return;
        onStart();
        setCanComplete(false);
        changeProgress('landingDetection', { flightStartAt: null });
        startLeg2(grade, sinceStop);
      }, LEG_2_DELAY_MS);
    },
  };
};
