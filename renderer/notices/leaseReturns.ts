/** Leased aircraft that their lessors took back because the fee wasn't covered. The player is told of each. */
import { create } from 'zustand';
import type { ReturnedLease } from '../../bridge/v1/fleet.ts';
import { useAuthorityStore } from '../state/statusStores.ts';

/** The oldest first. */
export const useLeaseReturns = create<{ readonly returned: readonly ReturnedLease[] }>(() => ({ returned: [] }));

export const confirmLeaseReturn = (): void => useLeaseReturns.setState(({ returned }) => ({ returned: returned.slice(1) }));

/** For as long as the page lives: most come with the first answer of the server, before the game shows. */
export const followLeaseReturns = (): (() => void) => {
  const ends = [
    window.v1API.onLeaseReturned((lease) => useLeaseReturns.setState(({ returned }) => ({ returned: [...returned, lease] }))),
    // The next player has other aircraft.
    useAuthorityStore.subscribe(({ status }, before) => {
      if (status.phase === 'OFFLINE' && before.status.phase !== 'OFFLINE') useLeaseReturns.setState({ returned: [] });
    }),
  ];
  return () => {
    for (const end of ends) end();
  };
};
