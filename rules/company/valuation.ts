/** What the company and its aircraft are worth, in whole dollars. */

import { DEFAULT_LIFE_HOURS, remainingLifeShare, WORN_OUT_VALUE_SHARE } from '../fleet/aircraftLifetimeAndSellPrice.ts';
import type { CatalogueAircraft, OwnedAircraftRow } from '../records/aircraft.ts';
import { floorDollars } from '../roundAndFormatDollars.ts';

type ValuedAircraft = Pick<OwnedAircraftRow, 'aircraft_id' | 'lease_due_at' | 'remaining_life_hours' | 'max_life_hours'>;
type ValuedType = Pick<CatalogueAircraft, 'price_new' | 'total_life_hours'>;
/** Returns the aircraft type with this id from the catalogue. */
type ReadType = (aircraftId: string) => ValuedType | null | undefined;

/**
 * Returns what an aircraft is worth. `baseLifeHours` is its lifetime in the catalogue. `maxLifeHours` also includes the hours
 * that mechanics have added.
 */
const calcAircraftAppraisalValue = (
  priceNew: number,
  remainingLifeHours: number,
  maxLifeHours = DEFAULT_LIFE_HOURS,
  baseLifeHours = maxLifeHours,
): number =>
  floorDollars(priceNew * Math.max(WORN_OUT_VALUE_SHARE, remainingLifeShare(remainingLifeHours, maxLifeHours, baseLifeHours)));

const appraise = (aircraft: ValuedAircraft, readType: ReadType): number => {
  // A leased aircraft is worth nothing to the company, because it belongs to somebody else.
  const type = aircraft.lease_due_at ? null : readType(aircraft.aircraft_id);
  if (!type) return 0;
  const catalogueLife = type.total_life_hours ?? undefined;
  const ownLife = aircraft.max_life_hours ?? undefined;
  return calcAircraftAppraisalValue(
    type.price_new,
    aircraft.remaining_life_hours ?? 0,
    ownLife ?? catalogueLife,
    catalogueLife ?? ownLife,
  );
};

export const calcAircraftAssetValue = (readType: ReadType, fleet: readonly ValuedAircraft[]): number =>
  fleet.reduce((sum, aircraft) => sum + appraise(aircraft, readType), 0);

/** Returns the value of cash and aircraft, minus the loan. It is negative if the company owes more than it has. */
export const calcTotalAssets = (
  readType: ReadType,
  fleet: readonly ValuedAircraft[],
  balance: number,
  loanAmount: number,
): number => balance + calcAircraftAssetValue(readType, fleet) - loanAmount;
