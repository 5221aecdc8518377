import type { RatingDefinition } from '../../rules/staff/playerLicenceRatings.ts';

/** Whether the player's level allows a check ride for a rating that they don't hold yet. */
export const hasAvailableCheckRideRating = (
  ratings: readonly Pick<RatingDefinition, 'index' | 'requiredLevel'>[],
  level: number,
  heldIndex: number,
): boolean => ratings.some(({ index, requiredLevel }) => index > Math.max(0, heldIndex) && requiredLevel <= level);
