/** Which aircraft the market offers, in which category, where, and to whom. */
import { getEffectiveCategory, RATING_EFFECTIVE_CATEGORY } from '../fleet/categoryForMissionsAndPilotRatings.ts';
import type { CatalogueAircraft } from '../records/aircraft.ts';
import type { AirportType } from '../records/airports.ts';
import { canPilotFly } from '../staff/licenceRatings.ts';

/** The categories by which the player can filter the market, in the order in which they are shown. */
export const ALL_CAT_ORDER = ['Single', 'Multi', 'Jet', 'Airliner', 'Military'] as const;
export type MarketCategory = (typeof ALL_CAT_ORDER)[number];

export const getMarketCategory = (category: string, engineCount?: number | null): MarketCategory => {
  const heading = getEffectiveCategory(category, engineCount);
  return ALL_CAT_ORDER.find((each) => each === heading) ?? 'Jet';
};

const CATALOG_HIDDEN_AIRCRAFT_IDS: readonly string[] = ['ML001', 'ML002'];

/** Whether the market offers new aircraft of this type, to buy or to lease. */
export const isSoldNew = ({
  aircraft_id,
  is_new,
  pilot_only,
}: Pick<CatalogueAircraft, 'aircraft_id' | 'is_new' | 'pilot_only'>): boolean =>
  is_new !== 0 && pilot_only === 0 && !CATALOG_HIDDEN_AIRCRAFT_IDS.includes(aircraft_id);

const MEDIUM_JET_IDS: readonly string[] = ['JT001', 'JT002'];

/** Returns the type of airport that sells the aircraft new. The airport of this type that is nearest to the hub delivers it. */
export const salesAirportTypeFor = (aircraftId: string, category: string): AirportType => {
  if (category === 'Single Piston') return 'small_airport';
  const soldAtMedium = category === 'Multi Piston' || category === 'Turboprop' || MEDIUM_JET_IDS.includes(aircraftId);
  return soldAtMedium ? 'medium_airport' : 'large_airport';
};

/** Whether the player's rating allows them to fly the aircraft. Otherwise they can't buy or lease it. */
export const canPlayerAcquireAircraft = (
  pilotRatingIndex: number,
  { category, engine_count, size }: Pick<CatalogueAircraft, 'category' | 'engine_count' | 'size'>,
): boolean => canPilotFly(RATING_EFFECTIVE_CATEGORY[pilotRatingIndex], category, engine_count, size);
