/** Lists the new aircraft on sale, and finds the airport that sells each. */
import { ALL_CAT_ORDER, getMarketCategory, isSoldNew, salesAirportTypeFor } from '../../../rules/market/aircraftForSale.ts';
import { calcNewDeliveryDurationMs } from '../../../rules/market/newAircraftDelivery.ts';
import type { CatalogueAircraft } from '../../../rules/records/aircraft.ts';
import type { AirportNameAndPosition } from '../../../rules/records/airports.ts';
import type { MarketFilter } from '../marketStore.ts';

/** The categories of propeller aircraft aren't in `ranks`. They get -1 and come first, because a company begins with them. */
const ranks: readonly string[] = ALL_CAT_ORDER;
const rank = ({ category }: CatalogueAircraft): number => ranks.indexOf(category);

export const listNewAircraft = (
  catalogue: readonly CatalogueAircraft[],
  { category, sort }: MarketFilter,
): CatalogueAircraft[] => {
  const sold = catalogue
    .filter(isSoldNew)
    .filter((type) => category === 'ALL' || getMarketCategory(type.category, type.engine_count) === category)
    .sort((a, b) => rank(a) - rank(b) || a.price_new - b.price_new);
  const direction = { price_asc: 1, price_desc: -1 }[sort as string];
  return direction ? sold.sort((a, b) => (a.price_new - b.price_new) * direction) : sold;
};

export interface SellerAirport extends AirportNameAndPosition {
  /** The distance to the hub. */
  readonly distNm: number;
}

/** Returns the nearest airport that sells this type, which can be the hub itself. Returns null when there is none. */
export const resolveSellerAp = async (
  { aircraft_id, category }: Pick<CatalogueAircraft, 'aircraft_id' | 'category'>,
  hub: Readonly<{ lat: number; lon: number }> | null,
): Promise<SellerAirport | null> => {
  if (!hub) return null;
  const seller = await window.airportsAPI.findNearestOfType(salesAirportTypeFor(aircraft_id, category), hub.lat, hub.lon);
  return seller && { ...seller, name: seller.name || seller.icao };
};

/** Returns how long the delivery takes. This is 0 when the hub itself sells the aircraft. */
export const getDeliveryDurationMs = (
  { icao, distNm }: SellerAirport,
  hubIcao: string | undefined,
  cruiseSpeedKts: number | null,
): number => (icao === hubIcao ? 0 : calcNewDeliveryDurationMs(distNm, cruiseSpeedKts));
