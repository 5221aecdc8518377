/** Chooses which used aircraft come up for sale, where and for how long. */
import { getEffectiveCategory } from '../../../rules/fleet/categoryForMissionsAndPilotRatings.ts';
import { usedListingPrice } from '../../../rules/market/aircraftPrices.ts';
import { type RegionCode, WL_REGIONS } from '../../../rules/market/regions.ts';
import { rollRemainingAircraftLife } from '../../../rules/market/usedAircraftSupply.ts';
import type { CatalogueAircraft, UsedAircraftRow } from '../../../rules/records/aircraft.ts';
import type { AirportType } from '../../../rules/records/airports.ts';
import { isAcInRegion } from './marketRegions.ts';

/** The categories of used aircraft, in the order in which a region gets its listings. */
const usedCategories = ['Single', 'Multi', 'Jet', 'Airliner'] as const;
type UsedCategory = (typeof usedCategories)[number];

/** How many listings of each category a region should have. */
const USED_TARGET_COUNT: Readonly<Record<UsedCategory, number>> = { Single: 12, Multi: 10, Jet: 5, Airliner: 4 };

const hour = 3_600_000;
const USED_EXPIRE_MS: Readonly<Record<UsedCategory, number>> = {
  Single: 3 * hour,
  Multi: 8 * hour,
  Jet: 24 * hour,
  Airliner: 48 * hour,
};

const USED_AP_TYPE_MAP: Readonly<Record<UsedCategory, readonly AirportType[]>> = {
  Single: ['small_airport', 'medium_airport'],
  Multi: ['small_airport', 'medium_airport', 'large_airport'],
  Jet: ['medium_airport', 'large_airport'],
  Airliner: ['large_airport'],
};

export type SellableAircraftType = Pick<CatalogueAircraft, 'aircraft_id' | 'category' | 'engine_count' | 'price_new'> & {
  readonly market_region: string;
};

type NewListing = Omit<UsedAircraftRow, 'id'>;

export interface MarketState {
  /** The listings that are for sale already. */
  readonly listings: readonly Pick<UsedAircraftRow, 'region_code' | 'aircraft_id'>[];
  /** The aircraft types that can come up for sale as used aircraft. */
  readonly catalogue: readonly SellableAircraftType[];
  /** Returns the codes of all airports of this type that sell aircraft in the region. */
  readonly sellers: (region: RegionCode, type: AirportType) => readonly string[];
  /** Milliseconds since the epoch. */
  readonly now: number;
  readonly random: () => number;
}

export const generateUsedAircraftListings = ({ listings, catalogue, sellers, now, random }: MarketState): NewListing[] => {
  const categories = new Map(catalogue.map((aircraft) => [aircraft.aircraft_id, getUsedMarketCategory(aircraft)]));

  const fill = (region: RegionCode, category: UsedCategory): NewListing[] => {
    const isOfShelf = (listing: MarketState['listings'][number]) =>
      listing.region_code === region && categories.get(listing.aircraft_id) === category;
    const needed = USED_TARGET_COUNT[category] - listings.filter(isOfShelf).length;
    if (needed <= 0) return [];
    const pool = catalogue.filter(
      (aircraft) => categories.get(aircraft.aircraft_id) === category && isAcInRegion(aircraft.market_region, region),
    );
    const airports = USED_AP_TYPE_MAP[category].flatMap((type) => sellers(region, type));
    return takeAny(pool, needed, random).flatMap((aircraft) => {
      const icao = airports[Math.floor(random() * airports.length)];
      return icao ? [listingOf(aircraft, region, icao, USED_EXPIRE_MS[category])] : [];
    });
  };

  const listingOf = (aircraft: SellableAircraftType, region_code: RegionCode, icao: string, lifetimeMs: number): NewListing => {
    const life_ratio = rollRemainingAircraftLife(random);
    return {
      region_code,
      icao,
      aircraft_id: aircraft.aircraft_id,
      price: usedListingPrice(aircraft.price_new, life_ratio),
      price_new: aircraft.price_new,
      generated_at: new Date(now).toISOString(),
      expires_at: new Date(now + lifetimeMs).toISOString(),
      life_ratio,
    };
  };

  return WL_REGIONS.flatMap((region) => usedCategories.flatMap((category) => fill(region, category)));
};

/** Returns the category of an aircraft type. Only those in `usedCategories` ever get listings. */
const getUsedMarketCategory = ({ category, engine_count }: SellableAircraftType): string =>
  getEffectiveCategory(category, engine_count, console.warn);

/** Returns `count` random entries without repetition, or all entries when there are fewer. */
const takeAny = <Entry>(entries: readonly Entry[], count: number, random: () => number): Entry[] => {
  const rest = [...entries];
  return entries.slice(0, count).flatMap(() => rest.splice(Math.floor(random() * rest.length), 1));
};
