/** Which aircraft the market offers, under which heading, where, and to whom. */
import { getEffectiveCategory, RATING_EFFECTIVE_CATEGORY } from '../fleet/categories.ts';
import type { CatalogueAircraft } from '../records/aircraft.ts';
import type { AirportType } from '../records/airports.ts';
import { canPilotFly } from '../staff/ratings.ts';

/** The headings, in the order in which they are shown. */
export const ALL_CAT_ORDER = ['Single', 'Multi', 'Jet', 'Airliner', 'Military'] as const;
export type MarketCategory = (typeof ALL_CAT_ORDER)[number];

export const getMarketCategory = (category: string, engineCount?: number | null): MarketCategory => {
  const heading = getEffectiveCategory(category, engineCount);
  return ALL_CAT_ORDER.find((each) => each === heading) ?? 'Jet';
};

const CATALOG_HIDDEN_AIRCRAFT_IDS: readonly string[] = ['ML001', 'ML002'];

/** Whether a type stands in the catalogue of new aircraft, to buy or to lease. */
export const isSoldNew = ({
  aircraft_id,
  is_new,
  pilot_only,
}: Pick<CatalogueAircraft, 'aircraft_id' | 'is_new' | 'pilot_only'>): boolean =>
  is_new !== 0 && pilot_only === 0 && !CATALOG_HIDDEN_AIRCRAFT_IDS.includes(aircraft_id);

const MEDIUM_JET_IDS: readonly string[] = ['JT001', 'JT002'];

/** New aircraft come from the airport of this type that lies nearest the hub. */
export const salesAirportTypeFor = (aircraftId: string, category: string): AirportType => {
  if (category === 'Single Piston') return 'small_airport';
  const soldAtMedium = category === 'Multi Piston' || category === 'Turboprop' || MEDIUM_JET_IDS.includes(aircraftId);
  return soldAtMedium ? 'medium_airport' : 'large_airport';
};

/** Who may not fly an aircraft may neither buy nor lease it. */
export const canPlayerAcquireAircraft = (
  pilotRatingIndex: number,
  { category, engine_count, size }: Pick<CatalogueAircraft, 'category' | 'engine_count' | 'size'>,
): boolean => canPilotFly(RATING_EFFECTIVE_CATEGORY[pilotRatingIndex], category, engine_count, size);
