/** Brings the server's news to the board of global contracts, whatever screen shows. */
import { useAuthorityStore } from '../state/statusStores.ts';
import { useCompetitiveContractStore } from './competitiveContractStore.ts';

export const followContracts = (): (() => void) => {
  const { receiveGlobalEvent, markSnapshotRequired, reset } = useCompetitiveContractStore.getState();
  const subscriptions = [
    window.globalEventsAPI.onGlobalEvent(receiveGlobalEvent),
    window.globalEventsAPI.onConnectionState(({ reconnected }) => {
      if (reconnected) markSnapshotRequired();
    }),
    useAuthorityStore.subscribe(({ status }, before) => {
      if (status.phase === 'OFFLINE' && before.status.phase !== 'OFFLINE') reset();
    }),
  ];
  return () => {
    for (const unsubscribe of subscriptions) unsubscribe();
  };
};
