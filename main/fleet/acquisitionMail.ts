/** Decides whether an arriving aircraft is new to the company, so that the player gets a mail about it. */
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';

export const isAircraftPurchaseDelivery = ({ status, dealer_icao }: Pick<OwnedAircraftRow, 'status' | 'dealer_icao'>): boolean =>
  status === 'DELIVERY' || (status === 'FERRY' && Boolean(dealer_icao));

const OTHER_ARRIVALS = new Set(['FERRY_COMPLETE', 'HUB_TRANSFER', 'AI_RETURN_HUB']);

/**
 * If the server names the cause of the flight, only this cause decides whether the player gets the mail. Otherwise one of the
 * flags has to be true: `persistedPurchaseDelivery` was noted when the arrival was reported, and `localPurchaseDelivery` comes
 * from the save.
 */
export const shouldSendAircraftAcquisitionEmail = (
  movementCause: string | null,
  persistedPurchaseDelivery: boolean,
  localPurchaseDelivery: boolean,
): boolean =>
  !OTHER_ARRIVALS.has(movementCause ?? '') &&
  (movementCause === 'DELIVERY_COMPLETE' || persistedPurchaseDelivery || localPurchaseDelivery);
