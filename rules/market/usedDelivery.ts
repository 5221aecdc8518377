/** Bringing a used aircraft from its seller to the hub: a hired pilot flies it there. */
import type { CatalogueAircraft } from '../records/aircraft.ts';
import type { PilotRating } from '../records/staff.ts';
import { RATING_BASE } from '../staff/pay.ts';

/** Dollars. */
const FUEL_PRICE_PER_LITER: Readonly<Record<string, number>> = {
  'Single Piston': 2,
  'Multi Piston': 2,
  Turboprop: 1.5,
  Jet: 1.5,
  Airliner: 1,
  Single: 2,
  Multi: 2,
};

/** All others are paid as "Single", turboprops too, whatever rating they need. */
const PAID_RATING: Readonly<Record<string, PilotRating>> = { 'Multi Piston': 'Multi', Jet: 'Jet', Airliner: 'Airliner' };

/** Dollars: a tenth of a week's base salary for each hour. */
const usedDeliveryPilotHourlyRate = (category: string): number => RATING_BASE[PAID_RATING[category] ?? 'Single'] / 10;

type DeliveredAircraft = Pick<CatalogueAircraft, 'category' | 'cruise_speed_kts' | 'fuel_burn_lph'>;

/** Whole dollars: fuel and pilot, each rounded. */
export const calcUsedDeliveryCost = (
  distanceNm: number,
  { category, cruise_speed_kts, fuel_burn_lph }: DeliveredAircraft,
): number => {
  const hours = Math.max(0, distanceNm) / (cruise_speed_kts || 1);
  const fuel = hours * (fuel_burn_lph ?? 0) * (FUEL_PRICE_PER_LITER[category] ?? 1.5);
  return Math.round(fuel) + Math.round(hours * usedDeliveryPilotHourlyRate(category));
};

/** Ten times faster than the flight, at least a minute. */
export const calcUsedDeliveryDurationMs = (distanceNm: number, cruiseSpeedKts?: number | null): number =>
  Math.max(60_000, ((Math.max(0, distanceNm) / (cruiseSpeedKts || 105)) * 3_600_000) / 10);
