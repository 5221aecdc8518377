/** Buys and leases new aircraft. The server decides; what it did is in the save before it answers. */
import type { LeaseReservation } from '../../../bridge/v1/fleet.ts';
import { getBuyPrice } from '../../../rules/market/aircraftPrices.ts';
import type { CatalogueAircraft } from '../../../rules/records/aircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { pictureOf } from '../AircraftPicture.tsx';
import { type Coupon, celebrate, useMarket } from '../marketStore.ts';
import { showNotice } from '../Notice.tsx';
import { findObstacle } from '../obstacles.ts';
import { orFailure, receiveAircraft } from '../receiveAircraft.ts';
import { purchaseErrorText } from '../refusals.ts';
import { type AircraftIdentity, registerAt } from '../registration.ts';
import { readCoupons } from '../useMarketData.ts';
import { deliveryMs, type Seller } from './newAircraft.ts';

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

const deliveryOf = ({ aircraft, seller }: NewDeal) => ({
  from: seller.icao,
  durationMs: deliveryMs(seller, useMarket.getState().hub?.icao, aircraft.cruise_speed_kts),
});

/** The answer was lost, and the company has shown since that the aircraft is there. */
const isHereAlready = (deal: NewDeal, registration: string | undefined): boolean => {
  const { aircraft: fleet } = usePlayerStore.getState();
  const own = registration && fleet.find((each) => each.registration === registration || each.reg === registration);
  if (!own) return false;
  const { display_name: name, image_key } = deal.aircraft;
  const arrivesInMs = own.transit_to_icao ? deliveryOf(deal).durationMs : 0;
  celebrate({ name, image: pictureOf(image_key), registration, arrivesInMs });
  return true;
};

/** True when the deal is over, for better or worse. */
export const buyNewAircraft = async (deal: NewDeal, coupon: Coupon | null): Promise<boolean> => {
  const { aircraft, seller, attempt } = deal;
  if (isHereAlready(deal, attempt.identity?.registration)) return true;
  const obstacle = findObstacle(aircraft, getBuyPrice(aircraft, coupon?.effect_value ?? 0));
  if (obstacle) {
    showNotice(obstacle);
    return false;
  }
  attempt.identity ??= await registerAt(seller.icao, aircraft);
  if (!attempt.identity) return false;
  const { registration } = attempt.identity;
  const options = { pickupIcao: seller.icao, registration, discountItemId: coupon?.item_id ?? null };
  const result = await orFailure(window.v1API.aircraftPurchase(aircraft.aircraft_id, options));
  if (!result.ok) {
    if (!result.retryable) attempt.identity = null;
    showNotice(purchaseErrorText(result.message, aircraft));
    return false;
  }
  receiveAircraft(aircraft, result.data, deliveryOf(deal));
  if (coupon) void readCoupons().catch((error) => console.error('[MarketTab] Discount inventory lookup failed', error));
  return true;
};

/** True when the deal is over, for better or worse. `fee`: dollars a week. */
export const leaseNewAircraft = async (deal: NewDeal, fee: number): Promise<boolean> => {
  const { aircraft, seller, attempt } = deal;
  const { aircraft_id } = aircraft;
  if (isHereAlready(deal, attempt.lease?.registration)) return true;
  const obstacle = findObstacle(aircraft, fee);
  if (obstacle) {
    showNotice(obstacle);
    return false;
  }
  if (!attempt.lease) {
    const identity = await registerAt(seller.icao, aircraft);
    if (!identity) return false;
    attempt.lease = await window.v1API.reserveAircraftLease(aircraft_id, seller.icao, identity.registration);
  }
  const result = await orFailure(window.v1API.aircraftLease(aircraft_id, { ...attempt.lease, pickupIcao: seller.icao }));
  if (!result.ok) {
    if (!result.retryable) attempt.lease = null;
    showNotice(purchaseErrorText(result.message, aircraft));
    return result.code === 'REQUEST_ALREADY_RESOLVED';
  }
  receiveAircraft(aircraft, result.data, deliveryOf(deal));
  return true;
};
