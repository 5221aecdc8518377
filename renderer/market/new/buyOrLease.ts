/** Buys and leases new aircraft. When the page gets the server's answer, the main process has already updated the save. */
import type { LeaseRequestIdAndRegistration } from '../../../bridge/v1/fleet.ts';
import { getBuyPrice } from '../../../rules/market/aircraftPrices.ts';
import type { CatalogueAircraft } from '../../../rules/records/aircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { settleAndExplainFailure } from '../../state/serverAnswers.ts';
import { type FactoryNewAircraftReply, receiveAircraft, receiveNewAircraft } from '../aircraftPurchaseAndLeaseAnswers.ts';
import { purchaseErrorText } from '../aircraftPurchaseRefusalTexts.ts';
import type { Coupon } from '../items/useOwnedCoupons.ts';
import { findPurchaseObstacle } from '../purchaseObstacles.ts';
import { type AircraftIdentity, generateUnusedRegistration } from '../registration.ts';
import { showNoticeIfTradeFailed, showTradeNotice } from '../tradeNotices.ts';
import type { SellerAirport } from './newAircraftAndSellerAirports.ts';

/**
 * The registration or lease in a request that has no definite answer yet. It is kept while the dialog is open, so that another
 * click repeats this request, instead of getting a second aircraft.
 */
export interface UnansweredDeal {
  identity?: AircraftIdentity | null;
  lease?: LeaseRequestIdAndRegistration | null;
}

interface NewDeal {
  readonly aircraft: CatalogueAircraft;
  readonly seller: SellerAirport;
  readonly attempt: UnansweredDeal;
}

/** Whether the aircraft is in the fleet already, because the answer to this attempt came late. */
export const isAlreadyInFleet = ({ identity, lease }: UnansweredDeal): boolean => {
  const marks = [identity?.registration, lease?.registration].filter(Boolean);
  return usePlayerStore.getState().aircraft.some(({ registration }) => marks.includes(registration ?? ''));
};

/** Returns true when the company has the aircraft. */
export const buyNewAircraft = async (deal: NewDeal, coupon: Coupon | null): Promise<boolean> => {
  const { aircraft, seller, attempt } = deal;
  if (isAlreadyInFleet(attempt)) return true;
  const obstacle = findPurchaseObstacle(aircraft, getBuyPrice(aircraft, coupon?.effect));
  if (obstacle) return showNoticeIfTradeFailed(obstacle);
  attempt.identity ??= await generateUnusedRegistration(seller.icao, aircraft);
  if (!attempt.identity) return false;
  const { registration } = attempt.identity;
  const discountItemId = coupon?.itemId ?? null;
  const options = { pickupIcao: seller.icao, registration, discountItemId };
  const purchase = window.v1API.aircraftPurchase(aircraft.aircraft_id, options);
  const receive = (data: FactoryNewAircraftReply) => receiveNewAircraft(data, discountItemId);
  const reason = await settleAndExplainFailure(purchase, receive, ({ message }) => {
    attempt.identity = null;
    return purchaseErrorText(message, aircraft);
  });
  return showNoticeIfTradeFailed(reason);
};

/**
 * Returns true when the company has the aircraft, or when an earlier call has already received the server's answer to this
 * request. `fee` is in dollars a week.
 */
export const leaseNewAircraft = async (deal: NewDeal, fee: number): Promise<boolean> => {
  const { aircraft, seller, attempt } = deal;
  const { aircraft_id } = aircraft;
  if (isAlreadyInFleet(attempt)) return true;
  const obstacle = findPurchaseObstacle(aircraft, fee);
  if (obstacle) return showNoticeIfTradeFailed(obstacle);
  if (!attempt.lease) {
    const identity = await generateUnusedRegistration(seller.icao, aircraft);
    if (!identity) return false;
    attempt.lease = await reserveLease(aircraft, seller, identity);
  }
  if (!attempt.lease) return false;
  const lease = window.v1API.aircraftLease(aircraft_id, { ...attempt.lease, pickupIcao: seller.icao });
  let isResolved = false;
  const reason = await settleAndExplainFailure(lease, receiveAircraft, ({ code, message }) => {
    attempt.lease = null;
    isResolved = code === 'REQUEST_ALREADY_RESOLVED';
    return purchaseErrorText(message, aircraft);
  });
  return showNoticeIfTradeFailed(reason) || isResolved;
};

/** Stores the request for the lease before it is sent. If that fails, tells the player and returns null. */
const reserveLease = async (
  aircraft: CatalogueAircraft,
  { icao }: SellerAirport,
  { registration }: AircraftIdentity,
): Promise<LeaseRequestIdAndRegistration | null> => {
  try {
    return await window.v1API.reserveAircraftLease(aircraft.aircraft_id, icao, registration);
  } catch (error) {
    console.error('[MarketTab] lease reservation', error);
    showTradeNotice(purchaseErrorText(undefined, aircraft));
    return null;
  }
};
