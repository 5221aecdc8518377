/** Passes the server's events to the board of contracts, even while the player looks at another screen. */
import { combineCleanups } from '../combineCleanups.ts';
import { callWhenAuthorityPhaseBegins } from '../state/serverAndSimulatorStatus.ts';
import { useCompetitiveContractStore } from './competitiveContractStore.ts';

export const receiveContractEvents = (): (() => void) => {
  const { receiveGlobalEvent, markSnapshotRequired, reset } = useCompetitiveContractStore.getState();
  return combineCleanups([
    window.globalEventsAPI.onGlobalEvent(receiveGlobalEvent),
    window.globalEventsAPI.onConnectionState(({ reconnected }) => {
      if (reconnected) markSnapshotRequired();
    }),
    callWhenAuthorityPhaseBegins('OFFLINE', reset),
  ]);
};
