/** Says how many hours an airframe lasts, and computes what a used aircraft sells for. */

import type { AircraftCategory } from '../records/aircraft.ts';
import { floorDollars } from '../roundAndFormatDollars.ts';

/** The lifetime in hours of aircraft without a `max_life_hours` of their own. */
export const TOTAL_LIFE_HOURS: Readonly<Record<AircraftCategory, number>> = {
  'Single Piston': 150,
  'Multi Piston': 150,
  Turboprop: 200,
  Jet: 300,
  Airliner: 500,
};
/** The lifetime in hours if neither the aircraft, its category nor the catalogue has one. */
export const DEFAULT_LIFE_HOURS = 175;

/** Whether the aircraft has no hours left to fly. False when its remaining hours aren't known. */
export const isWornOut = ({ remaining_life_hours }: { readonly remaining_life_hours: number | null | undefined }): boolean =>
  (remaining_life_hours ?? 1) <= 0;

/** Even a worn-out aircraft adds this share of a new one's price to the company's value. */
export const WORN_OUT_VALUE_SHARE = 0.01;

/** Returns the share of the catalogue lifetime that is left. Hours that mechanics have added don't count. */
export const remainingLifeShare = (remainingHours: number, maxHours: number, baseHours: number): number => {
  if (baseHours <= 0) return WORN_OUT_VALUE_SHARE;
  const addedHours = Math.max(0, maxHours - baseHours);
  return Math.max(0, remainingHours - addedHours) / baseHours;
};

/** The share of the aircraft's value that the company loses when it sells the aircraft. */
const AIRCRAFT_SELL_FEE_RATE = 0.5;

export const calcAircraftSellPrice = (
  priceNew: number,
  remainingHours: number,
  maxHours = DEFAULT_LIFE_HOURS,
  baseHours = maxHours,
): number => {
  const life = remainingLifeShare(remainingHours, maxHours, baseHours);
  const share = life >= WORN_OUT_VALUE_SHARE ? life * (1 - AIRCRAFT_SELL_FEE_RATE) : 0.001 + life * 0.4;
  return floorDollars(priceNew * share);
};
