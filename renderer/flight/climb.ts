import { type Climb, updateClimb } from '../../rules/flight/progressSteps.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import type { Reaction } from './reactionsToStores.ts';

/** Creates a `Reaction` that notices when the aircraft has ended its climb and is cruising. */
export const createClimbWatch = (): Reaction => {
  let climb: Climb | null = null;
  return {
    watch: () => {
      const { activeMission, phase } = useMissionStore.getState();
      return [useSimConnectStore.getState().flightData, isPaused(), phase, activeMission?.id];
    },
    run: () => {
      const { phase, climbState, changeProgress } = useMissionStore.getState();
      // `levelMs` counts how long the aircraft hasn't been climbing. The count begins again if something else has replaced the
      // store's `climbState` since the last sample.
      const known = climb?.climbState === climbState ? climb : { climbState, levelMs: 0, countedAt: null };
      const { flightData } = useSimConnectStore.getState();
      const next = updateClimb(known, phase, flightData ?? {}, { now: Date.now(), paused: isPaused() });
      changeProgress('climbState', next.climbState);
      climb = { ...next, climbState: useMissionStore.getState().climbState };
    },
  };
};
