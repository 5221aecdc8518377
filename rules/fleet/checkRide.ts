/** Finds the aircraft types with which the player can fly a check ride. */
import type { CatalogueAircraft } from '../records/aircraft.ts';
import { getEffectiveCategory, RATING_EFFECTIVE_CATEGORY } from './categoryForMissionsAndPilotRatings.ts';

/** The airliners that the Airliner check ride accepts. */
export const AIRLINER_CHECKRIDE_SHORT_NAMES: readonly string[] = ['A320', 'A320N', 'A321', 'B737', 'B738', 'B738F'];

type TypeRow = Pick<CatalogueAircraft, 'short_name' | 'category' | 'engine_count' | 'size'>;

export const getCheckRideEligibleShortNames = (
  catalogue: readonly TypeRow[],
  requiredCategory: string,
  ratingIndex: number,
): string[] => {
  const rating = RATING_EFFECTIVE_CATEGORY[ratingIndex] === 'Heavy' ? 'Heavy' : requiredCategory;
  const isFlownFor = ({ category, size, engine_count }: TypeRow): boolean =>
    rating === 'Heavy' ? category === 'Airliner' && size === 'heavy' : getEffectiveCategory(category, engine_count) === rating;

  const shortNames = catalogue.filter((type) => type.short_name && isFlownFor(type)).map((type) => type.short_name);
  return rating === 'Airliner' ? shortNames.filter((name) => AIRLINER_CHECKRIDE_SHORT_NAMES.includes(name)) : shortNames;
};

/**
 * Whether the player can fly the check ride with the aircraft in the simulator. `shortName` is missing if that aircraft wasn't
 * recognised.
 */
export const isCheckRideAircraftEligible = (shortName: string | null | undefined, eligible: readonly string[]): boolean =>
  Boolean(shortName && eligible.includes(shortName));
