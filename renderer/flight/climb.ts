import { type Climb, followClimb } from '../../rules/flight/progressSteps.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import type { Reaction } from './reactions.ts';

/** Notes when the climb has become cruise. */
export const createClimbWatch = (): Reaction => {
  let climb: Climb | null = null;
  return {
    watch: () => {
      const { activeMission, phase } = useMissionStore.getState();
      return [useSimConnectStore.getState().flightData, isPaused(), phase, activeMission?.id];
    },
    run: () => {
      const { phase, climbState, changeProgress } = useMissionStore.getState();
      // The count belongs to the record: with another one it begins again.
      const known = climb?.climbState === climbState ? climb : { climbState, levelMs: 0, countedAt: null };
      const { flightData } = useSimConnectStore.getState();
      const next = followClimb(known, phase, flightData ?? {}, { now: Date.now(), paused: isPaused() });
      changeProgress('climbState', next.climbState);
      climb = { ...next, climbState: useMissionStore.getState().climbState };
    },
  };
};
