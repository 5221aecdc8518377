import { type ClimbProgress, updateClimbProgress } from '../../rules/flight/flightProgressBar.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';

/** Creates the function that notices with each sample whether the aircraft has ended its climb and is cruising. */
export const createCruiseDetector = (): (() => void) => {
  let climb: ClimbProgress | null = null;
  return () => {
    const { phase, climbState, changeProgress } = useMissionStore.getState();
    // `levelMs` counts how long the aircraft hasn't been climbing. The count begins again if something else has replaced the
    // store's `climbState` since the last sample.
    const known = climb?.climbState === climbState ? climb : { climbState, levelMs: 0, countedAt: null };
    const { flightData } = useSimConnectStore.getState();
    const next = updateClimbProgress(known, phase, flightData ?? {}, { now: Date.now(), paused: isSimulatorPaused() });
    changeProgress('climbState', next.climbState);
    climb = { ...next, climbState: useMissionStore.getState().climbState };
  };
};
