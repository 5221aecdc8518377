import type { RatingDefinition } from '../../rules/staff/ratingLadder.ts';

/** The player may go for a rating that he doesn't hold. */
export const hasAvailableCheckRideRating = (
  ratings: readonly Pick<RatingDefinition, 'index' | 'requiredLevel'>[],
  level: number,
  heldIndex: number,
): boolean => ratings.some(({ index, requiredLevel }) => index > Math.max(0, heldIndex) && requiredLevel <= level);
