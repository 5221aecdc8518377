/** What aircraft cost, new and used, in whole dollars. The player sells his own at `calcAircraftSellPrice`. */
import { floorDollars } from '../dollars.ts';
import type { CatalogueAircraft, UsedAircraftRow } from '../records/aircraft.ts';

/** The price of a new aircraft, less a discount coupon if one is used: a fraction. */
export const getBuyPrice = ({ price_new }: Pick<CatalogueAircraft, 'price_new'>, couponDiscount = 0): number =>
  floorDollars(price_new * (1 - couponDiscount));

/** The price in a listing of the used market, by the share of life that the aircraft has left. */
export const usedListingPrice = (priceNew: number, lifeRatio: number): number => Math.round(priceNew * lifeRatio);

/** What a listed aircraft costs before its delivery, less the M07 discount of the hub's mechanics: a fraction. */
export const usedPurchasePrice = (listingPrice: number, mechanicDiscount: number): number =>
  Math.round(listingPrice * (1 - mechanicDiscount));

interface UsedMarketChanges {
  readonly repriced: readonly Pick<UsedAircraftRow, 'id' | 'price' | 'price_new'>[];
  /** Ids of listings whose aircraft is no longer sold. */
  readonly withdrawn: readonly number[];
}

/** What has to change for the listings to follow the catalogue. `prices` maps the id of each type to its new price. */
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
