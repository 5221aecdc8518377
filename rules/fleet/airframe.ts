/** How long an airframe lives, and what is paid for one that has lived a while. */
import { floorDollars } from '../dollars.ts';
import type { AircraftCategory } from '../records/aircraft.ts';

/** Hours, for aircraft without a `max_life_hours` of their own. */
export const TOTAL_LIFE_HOURS: Readonly<Record<AircraftCategory, number>> = {
  'Single Piston': 150,
  'Multi Piston': 150,
  Turboprop: 200,
  Jet: 300,
  Airliner: 500,
};
/** Where neither the aircraft, its category nor the catalogue tells. */
export const DEFAULT_LIFE_HOURS = 175;

/** It never flies again. One of which nobody knows the hours does. */
export const isWornOut = ({ remaining_life_hours }: { readonly remaining_life_hours: number | null | undefined }): boolean =>
  (remaining_life_hours ?? 1) <= 0;

/** What an airframe is worth at least, as a share of its new price. */
export const WORN_OUT_SHARE = 0.01;

/** The share of its catalogue life that is left; hours added by upgrades are not paid for. */
export const appraisedLifeShare = (remainingHours: number, maxHours: number, baseHours: number): number => {
  if (baseHours <= 0) return WORN_OUT_SHARE;
  const addedHours = Math.max(0, maxHours - baseHours);
  return Math.max(0, remainingHours - addedHours) / baseHours;
};

/** Withheld from the appraised value. */
const AIRCRAFT_SELL_FEE_RATE = 0.5;

export const calcAircraftSellPrice = (
  priceNew: number,
  remainingHours: number,
  maxHours = DEFAULT_LIFE_HOURS,
  baseHours = maxHours,
): number => {
  const life = appraisedLifeShare(remainingHours, maxHours, baseHours);
  const share = life >= WORN_OUT_SHARE ? life * (1 - AIRCRAFT_SELL_FEE_RATE) : 0.001 + life * 0.4;
  return floorDollars(priceNew * share);
};
