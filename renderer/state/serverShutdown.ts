/** What the main process tells of an announced shutdown of the game server. */
import type { MaintenanceState } from '../../bridge/serverShutdown.ts';

/** `hear` gets the present state, then each new one, and none that is out of date. Gives the function that ends it. */
export const followShutdown = (hear: (state: MaintenanceState) => void): (() => void) => {
  let isActive = true;
  let lastSequence = -1;
  const receive = (state: MaintenanceState): void => {
    if (!isActive || state.sequence < lastSequence) return;
    lastSequence = state.sequence;
    hear(state);
  };
  const unsubscribe = window.appAPI.onMaintenanceState(receive);
  // Without an answer the next news bring the state.
  window.appAPI.getMaintenanceState().then(receive, () => undefined);
  return () => {
    isActive = false;
    unsubscribe();
  };
};
