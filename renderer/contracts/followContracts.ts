/** Brings the server's news to the board of global contracts, whatever screen shows. */
import { endAll } from '../endAll.ts';
import { whenPhaseIs } from '../state/statusStores.ts';
import { useCompetitiveContractStore } from './competitiveContractStore.ts';

export const followContracts = (): (() => void) => {
  const { receiveGlobalEvent, markSnapshotRequired, reset } = useCompetitiveContractStore.getState();
  return endAll([
    window.globalEventsAPI.onGlobalEvent(receiveGlobalEvent),
    window.globalEventsAPI.onConnectionState(({ reconnected }) => {
      if (reconnected) markSnapshotRequired();
    }),
    whenPhaseIs('OFFLINE', reset),
  ]);
};
