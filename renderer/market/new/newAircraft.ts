/** The catalogue of new aircraft in the order in which it is shown, and where each comes from. */
import { ALL_CAT_ORDER, getMarketCategory, isSoldNew, salesAirportTypeFor } from '../../../rules/market/acquisition.ts';
import { calcNewDeliveryDurationMs } from '../../../rules/market/newDelivery.ts';
import type { CatalogueAircraft } from '../../../rules/records/aircraft.ts';
import type { AirportPlace } from '../../../rules/records/airports.ts';
import type { Choice } from '../marketStore.ts';

/** Those with propellers first, whatever their engines: a company grows that way. */
const ranks: readonly string[] = ALL_CAT_ORDER;
const rank = ({ category }: CatalogueAircraft): number => ranks.indexOf(category);

export const listNewAircraft = (catalogue: readonly CatalogueAircraft[], { category, sort }: Choice): CatalogueAircraft[] => {
  const sold = catalogue
    .filter(isSoldNew)
    .filter((type) => category === 'ALL' || getMarketCategory(type.category, type.engine_count) === category)
    .sort((a, b) => rank(a) - rank(b) || a.price_new - b.price_new);
  const direction = { price_asc: 1, price_desc: -1 }[sort as string];
  return direction ? sold.sort((a, b) => (a.price_new - b.price_new) * direction) : sold;
};

export interface Seller extends AirportPlace {
  /** To the hub. */
  readonly distNm: number;
}

/** The nearest airport that sells this type; the hub itself, where it does. Null when there is none. */
export const resolveSellerAp = async (
  { aircraft_id, category }: Pick<CatalogueAircraft, 'aircraft_id' | 'category'>,
  hub: Readonly<{ lat: number; lon: number }> | null,
): Promise<Seller | null> => {
  if (!hub) return null;
  const seller = await window.airportsAPI.findNearestOfType(salesAirportTypeFor(aircraft_id, category), hub.lat, hub.lon);
  return seller && { ...seller, name: seller.name || seller.icao };
};

/** 0 when the company fetches it at its own hub. */
export const deliveryMs = ({ icao, distNm }: Seller, hubIcao: string | undefined, cruiseSpeedKts: number | null): number =>
  icao === hubIcao ? 0 : calcNewDeliveryDurationMs(distNm, cruiseSpeedKts);
