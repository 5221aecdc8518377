/** Groups the aircraft categories of the catalogue as ratings, missions and mechanics need them. */
import { type PilotLicenceRating, pilotLicenceRatings } from '../records/staff.ts';

/** Pilot ratings by the player's rating index. */
export const RATING_EFFECTIVE_CATEGORY: readonly PilotLicenceRating[] = pilotLicenceRatings;

/** Returns "Single" or "Multi" for propeller aircraft, and any other category as it is. Reports unknown categories to `warn`. */
export const getEffectiveCategory = (category: string, engineCount?: number | null, warn?: (line: string) => void): string => {
  switch (category) {
    case 'Turboprop':
      return engineCount === 1 ? 'Single' : 'Multi';
    case 'Single Piston':
      return 'Single';
    case 'Multi Piston':
      return 'Multi';
    case 'Jet':
    case 'Airliner':
    case 'Drone':
    case 'Military':
      return category;
    default:
      warn?.(`[getEffectiveCategory] 알 수 없는 category: "${category}" — 그대로 반환합니다`);
      return category;
  }
};

/** Whether two aircraft types are so alike that one can fly the other's missions. */
export const isSameMatchGroup = (
  categoryA: string,
  engineCountA: number | null | undefined,
  engineTypeA: string | null | undefined,
  categoryB: string,
  engineCountB: number | null | undefined,
  engineTypeB: string | null | undefined,
): boolean =>
  getEffectiveCategory(categoryA, engineCountA) === getEffectiveCategory(categoryB, engineCountB) &&
  (engineTypeA ?? '') === (engineTypeB ?? '');

/** Returns the id of the mechanic skill for engines of this category. */
export const getCategorySkillId = (category: string): 'M08' | 'M09' | 'M10' | 'M11' | undefined => {
  switch (category) {
    case 'Piston':
    case 'Single Piston':
    case 'Multi Piston':
    case 'Single':
    case 'Multi':
      return 'M08';
    case 'Turboprop':
      return 'M09';
    case 'Jet':
      return 'M10';
    case 'Airliner':
      return 'M11';
    default:
      return undefined;
  }
};
