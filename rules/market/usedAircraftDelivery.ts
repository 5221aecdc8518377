/** What it costs, and how long it takes, to have a hired pilot bring a used aircraft from its seller to the hub. */
import type { CatalogueAircraft } from '../records/aircraft.ts';
import type { PilotLicenceRating } from '../records/staff.ts';
import { RATING_BASE } from '../staff/salaries.ts';

/** Dollars, by aircraft category. */
const FUEL_PRICE_PER_LITER: Readonly<Record<string, number>> = {
  'Single Piston': 2,
  'Multi Piston': 2,
  Turboprop: 1.5,
  Jet: 1.5,
  Airliner: 1,
  Single: 2,
  Multi: 2,
};

/** The rating by which the delivery pilot is paid, by aircraft category. Other categories count as "Single", even turboprops. */
const PAID_RATING: Readonly<Record<string, PilotLicenceRating>> = { 'Multi Piston': 'Multi', Jet: 'Jet', Airliner: 'Airliner' };

/** Returns dollars an hour: a tenth of the weekly base salary. */
const usedDeliveryPilotHourlyRate = (category: string): number => RATING_BASE[PAID_RATING[category] ?? 'Single'] / 10;

type DeliveredAircraft = Pick<CatalogueAircraft, 'category' | 'cruise_speed_kts' | 'fuel_burn_lph'>;

/** Returns the price of fuel and pilot, each rounded to whole dollars. */
export const calcUsedDeliveryCost = (
  distanceNm: number,
  { category, cruise_speed_kts, fuel_burn_lph }: DeliveredAircraft,
): number => {
  const hours = Math.max(0, distanceNm) / (cruise_speed_kts || 1);
  const fuel = hours * (fuel_burn_lph ?? 0) * (FUEL_PRICE_PER_LITER[category] ?? 1.5);
  return Math.round(fuel) + Math.round(hours * usedDeliveryPilotHourlyRate(category));
};

/** Returns a tenth of the time that the flight would take, but at least a minute. */
export const calcUsedDeliveryDurationMs = (distanceNm: number, cruiseSpeedKts?: number | null): number =>
  Math.max(60_000, ((Math.max(0, distanceNm) / (cruiseSpeedKts || 105)) * 3_600_000) / 10);
