/** Buys and leases new aircraft. The server decides; what it did is in the save before it answers. */
import type { LeaseReservation } from '../../../bridge/v1/fleet.ts';
import { getBuyPrice } from '../../../rules/market/aircraftPrices.ts';
import type { CatalogueAircraft } from '../../../rules/records/aircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { doneOrReason } from '../../state/serverAnswers.ts';
import type { Coupon } from '../items/useCoupons.ts';
import { isDoneOrTold, showNotice } from '../Notice.tsx';
import { findObstacle } from '../obstacles.ts';
import { type NewAircraft, receiveAircraft, receiveNewAircraft } from '../receiveAircraft.ts';
import { purchaseErrorText } from '../refusals.ts';
import { type AircraftIdentity, registerAt } from '../registration.ts';
import type { Seller } from './newAircraft.ts';

/**
 * What was sent and has no definite answer. It lasts as long as the dialog: the next click is the same wish, and must
 * not bring a second aircraft.
 */
export interface Attempt {
  identity?: AircraftIdentity | null;
  lease?: LeaseReservation | null;
}

interface NewDeal {
  readonly aircraft: CatalogueAircraft;
  readonly seller: Seller;
  readonly attempt: Attempt;
}

/** The answer came late, and the player has been told. */
export const isHereAlready = ({ identity, lease }: Attempt): boolean => {
  const marks = [identity?.registration, lease?.registration].filter(Boolean);
  return usePlayerStore.getState().aircraft.some(({ registration }) => marks.includes(registration ?? ''));
};

/** True when the deal is over, for better or worse. */
export const buyNewAircraft = async (deal: NewDeal, coupon: Coupon | null): Promise<boolean> => {
  const { aircraft, seller, attempt } = deal;
  if (isHereAlready(attempt)) return true;
  const obstacle = findObstacle(aircraft, getBuyPrice(aircraft, coupon?.effect));
  if (obstacle) return isDoneOrTold(obstacle);
  attempt.identity ??= await registerAt(seller.icao, aircraft);
  if (!attempt.identity) return false;
  const { registration } = attempt.identity;
  const discountItemId = coupon?.itemId ?? null;
  const options = { pickupIcao: seller.icao, registration, discountItemId };
  const purchase = window.v1API.aircraftPurchase(aircraft.aircraft_id, options);
  const receive = (data: NewAircraft) => receiveNewAircraft(data, discountItemId);
  const reason = await doneOrReason(purchase, receive, ({ message }) => {
    attempt.identity = null;
    return purchaseErrorText(message, aircraft);
  });
  return isDoneOrTold(reason);
};

/** True when the deal is over, for better or worse. `fee`: dollars a week. */
export const leaseNewAircraft = async (deal: NewDeal, fee: number): Promise<boolean> => {
  const { aircraft, seller, attempt } = deal;
  const { aircraft_id } = aircraft;
  if (isHereAlready(attempt)) return true;
  const obstacle = findObstacle(aircraft, fee);
  if (obstacle) return isDoneOrTold(obstacle);
  if (!attempt.lease) {
    const identity = await registerAt(seller.icao, aircraft);
    if (!identity) return false;
    attempt.lease = await reserveLease(aircraft, seller, identity);
  }
  if (!attempt.lease) return false;
  const lease = window.v1API.aircraftLease(aircraft_id, { ...attempt.lease, pickupIcao: seller.icao });
  let isResolved = false;
  const reason = await doneOrReason(lease, receiveAircraft, ({ code, message }) => {
    attempt.lease = null;
    isResolved = code === 'REQUEST_ALREADY_RESOLVED';
    return purchaseErrorText(message, aircraft);
  });
  return isDoneOrTold(reason) || isResolved;
};

/** Null when it can't be reserved; the player has then been told so. */
const reserveLease = async (
  aircraft: CatalogueAircraft,
  { icao }: Seller,
  { registration }: AircraftIdentity,
): Promise<LeaseReservation | null> => {
  try {
    return await window.v1API.reserveAircraftLease(aircraft.aircraft_id, icao, registration);
  } catch (error) {
    console.error('[MarketTab] lease reservation', error);
    showNotice(purchaseErrorText(undefined, aircraft));
    return null;
  }
};
