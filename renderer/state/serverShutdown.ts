/** Passes on what the main process announces about a shutdown of the game server. */
import type { MaintenanceState } from '../../bridge/serverShutdownAndFlightPay.ts';

/**
 * Calls `hear` with the current state and each later one, but never with an outdated one. Returns the function that stops this.
 */
export const followShutdown = (hear: (state: MaintenanceState) => void): (() => void) => {
  let isActive = true;
  let lastSequence = -1;
  const receive = (state: MaintenanceState): void => {
    if (!isActive || state.sequence < lastSequence) return;
    lastSequence = state.sequence;
    hear(state);
  };
  const unsubscribe = window.appAPI.onMaintenanceState(receive);
  // If this request fails, the page learns the state only when the state changes.
  window.appAPI.getMaintenanceState().then(receive, () => undefined);
  return () => {
    isActive = false;
    unsubscribe();
  };
};
