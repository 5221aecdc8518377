/** Which arrivals bring the player an aircraft that is new to him. */
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';

export const isAircraftPurchaseDelivery = ({ status, dealer_icao }: Pick<OwnedAircraftRow, 'status' | 'dealer_icao'>): boolean =>
  status === 'DELIVERY' || (status === 'FERRY' && Boolean(dealer_icao));

const OTHER_ARRIVALS = new Set(['FERRY_COMPLETE', 'HUB_TRANSFER', 'AI_RETURN_HUB']);

/** The server's cause decides where it names one. `persisted`: noted when the arrival was reported. `local`: what the save shows. */
export const shouldSendAircraftAcquisitionEmail = (
  movementCause: string | null,
  persistedPurchaseDelivery: boolean,
  localPurchaseDelivery: boolean,
): boolean =>
  !OTHER_ARRIVALS.has(movementCause ?? '') &&
  (movementCause === 'DELIVERY_COMPLETE' || persistedPurchaseDelivery || localPurchaseDelivery);
