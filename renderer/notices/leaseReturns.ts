/** Leased aircraft that their lessors took back because the fee wasn't covered. The player is told of each. */
import { create } from 'zustand';
import type { ReturnedLease } from '../../bridge/v1/fleet.ts';
import { fields, nullOr, number, text } from '../../rules/shapes.ts';
import { endAll } from '../endAll.ts';
import { keepSessionNews, readSessionNews } from '../state/sessionNews.ts';
import { whenPhaseIs } from '../state/statusStores.ts';

const storageKey = 'wl_lease_returns';
const returnedLease = fields<ReturnedLease>({
  eventId: nullOr(number),
  aircraftName: text,
  registration: text,
  requiredFee: nullOr(number),
});

/** The oldest first. */
export const useLeaseReturns = create<{ readonly returned: readonly ReturnedLease[] }>(() => ({
  returned: readSessionNews(storageKey, returnedLease),
}));
useLeaseReturns.subscribe(({ returned }) => keepSessionNews(storageKey, returned));

export const confirmLeaseReturn = (): void => useLeaseReturns.setState(({ returned }) => ({ returned: returned.slice(1) }));

/** For as long as the page lives: most come with the first answer of the server, before the game shows. */
export const followLeaseReturns = (): (() => void) =>
  endAll([
    window.v1API.onLeaseReturned((lease) => useLeaseReturns.setState(({ returned }) => ({ returned: [...returned, lease] }))),
    // The next player has other aircraft.
    whenPhaseIs('OFFLINE', () => useLeaseReturns.setState({ returned: [] })),
  ]);
