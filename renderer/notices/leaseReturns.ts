/**
 * Remembers which leased aircraft were taken back, for an unpaid fee or for wear, until the player has confirmed the message
 * about each.
 */
import { create } from 'zustand';
import type { ReturnedLease } from '../../bridge/v1/fleet.ts';
import { nullOr, number, shapeWithFields, text } from '../../rules/valueShapes.ts';
import { combineCleanups } from '../combineCleanups.ts';
import { keepNoticesAcrossReload, readNoticesAfterReload } from '../state/noticesKeptAcrossReload.ts';
import { callWhenAuthorityPhaseBegins } from '../state/serverAndSimulatorStatus.ts';

const storageKey = 'wl_lease_returns';
const returnedLease = shapeWithFields<ReturnedLease>({
  eventId: nullOr(number),
  aircraftName: text,
  registration: text,
  requiredFee: nullOr(number),
});

/** The aircraft that were taken back, until the player has confirmed the message about each. The oldest message comes first. */
export const useLeaseReturns = create<{ readonly returned: readonly ReturnedLease[] }>(() => ({
  returned: readNoticesAfterReload(storageKey, returnedLease),
}));
useLeaseReturns.subscribe(({ returned }) => keepNoticesAcrossReload(storageKey, returned));

export const dismissLeaseReturnNotice = (): void => useLeaseReturns.setState(({ returned }) => ({ returned: returned.slice(1) }));

/**
 * To be called as soon as the page loads. News of aircraft that were taken back mostly comes with the server's first answer,
 * before the game opens.
 */
export const followLeaseReturns = (): (() => void) =>
  combineCleanups([
    window.v1API.onLeaseReturned((lease) => useLeaseReturns.setState(({ returned }) => ({ returned: [...returned, lease] }))),
    // When the player signs out, the messages are dropped, because they don't concern the next player.
    callWhenAuthorityPhaseBegins('OFFLINE', () => useLeaseReturns.setState({ returned: [] })),
  ]);
