/**
 * Computes what new and used aircraft cost, in whole dollars. For what the player gets when selling an aircraft, see
 * `calcAircraftSellPrice`.
 */

import type { CatalogueAircraft, UsedAircraftRow } from '../records/aircraft.ts';
import { floorDollars } from '../roundAndFormatDollars.ts';

/** Returns the price of a new aircraft. `couponDiscount` is a fraction. */
export const getBuyPrice = ({ price_new }: Pick<CatalogueAircraft, 'price_new'>, couponDiscount = 0): number =>
  floorDollars(price_new * (1 - couponDiscount));

/** Returns the price at which a used aircraft is listed. `lifeRatio` is the share of life that it has left. */
export const usedListingPrice = (priceNew: number, lifeRatio: number): number => Math.round(priceNew * lifeRatio);

/**
 * Returns the price of a used aircraft without its delivery. `mechanicDiscount` is the fraction that the hub's mechanics save.
 */
export const usedPurchasePrice = (listingPrice: number, mechanicDiscount: number): number =>
  Math.round(listingPrice * (1 - mechanicDiscount));

interface UsedMarketChanges {
  readonly repriced: readonly Pick<UsedAircraftRow, 'id' | 'price' | 'price_new'>[];
  /** Ids of listings whose aircraft is no longer sold. */
  readonly withdrawn: readonly number[];
}

/**
 * Compares the used aircraft on sale with the catalogue. Returns which of them get a new price, and which are withdrawn. `prices`
 * holds the price of a new aircraft by the id of its type.
 */
export const refreshUsedMarketPrices = (
  listings: readonly Pick<UsedAircraftRow, 'id' | 'aircraft_id' | 'price' | 'price_new' | 'life_ratio'>[],
  prices: ReadonlyMap<string, number>,
): UsedMarketChanges => {
  const repriced: Pick<UsedAircraftRow, 'id' | 'price' | 'price_new'>[] = [];
  const withdrawn: number[] = [];
  for (const listing of listings) {
    const price_new = prices.get(listing.aircraft_id) ?? 0;
    const price = usedListingPrice(price_new, listing.life_ratio);
    if (price_new <= 0) withdrawn.push(listing.id);
    else if (price !== listing.price || price_new !== listing.price_new) repriced.push({ id: listing.id, price, price_new });
  }
  return { repriced, withdrawn };
};
