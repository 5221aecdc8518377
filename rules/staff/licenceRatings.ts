/** Decides which aircraft pilots can fly and mechanics can maintain, and at which level they get a higher rating. */
import {
  type EmployeeLicenceRating,
  type EmployeeRole,
  type HiredEmployee,
  type MechanicLicenceRating,
  type PilotLicenceRating,
  pilotLicenceRatings,
} from '../records/staff.ts';

/** Lowest first, like `MECHANIC_RATING_ORDER`. */
export const PILOT_RATING_ORDER: readonly PilotLicenceRating[] = pilotLicenceRatings;
export const MECHANIC_RATING_ORDER: readonly MechanicLicenceRating[] = ['Piston', 'Turboprop', 'Jet', 'Airliner'];

/**
 * The ratings through which employees of each role rise, lowest first. Dispatchers always keep their rating, and HR staff have
 * none.
 */
const RATING_PROGRESSION: Readonly<Record<EmployeeRole, readonly (EmployeeLicenceRating | null)[]>> = {
  PILOT: PILOT_RATING_ORDER,
  DISPATCHER: [],
  MECHANIC: MECHANIC_RATING_ORDER,
  HR: [],
};

/** Returns the ratings through which employees of the role rise. Empty for a role that only a later version of the server has. */
export const ratingLadder = (role: EmployeeRole): readonly (EmployeeLicenceRating | null)[] => RATING_PROGRESSION[role] ?? [];

/** The level at which a pilot gets each rating. Mechanics don't use these levels: they get their next rating every 5 levels. */
export const RATING_UNLOCK_LEVEL: Readonly<Record<PilotLicenceRating | 'Piston' | 'Turboprop', number>> = {
  Single: 1,
  Multi: 5,
  Jet: 10,
  Airliner: 20,
  Heavy: 25,
  Piston: 1,
  Turboprop: 5,
};
const MECHANIC_LEVELS_PER_STEP = 5;

/** Returns the rating that an employee has at this level. A rating that can't rise stays as it is. */
export const getUnlockedRating = (
  initRating: EmployeeLicenceRating,
  level: number,
  role: EmployeeRole,
  currentRating: EmployeeLicenceRating = initRating,
): EmployeeLicenceRating => {
  const ladder = ratingLadder(role);
  const first = ladder.indexOf(initRating);
  if (role !== 'PILOT') {
    const steps = Math.floor(level / MECHANIC_LEVELS_PER_STEP);
    return first < 0 ? initRating : (ladder[Math.min(first + steps, ladder.length - 1)] ?? initRating);
  }
  const current = ladder.indexOf(currentRating);
  if (first < 0 || current < 0) return currentRating;
  const unlocked = PILOT_RATING_ORDER.findLastIndex((rating) => level >= RATING_UNLOCK_LEVEL[rating]);
  return ladder[Math.max(first, current, unlocked)] ?? currentRating;
};

/** Returns the rating that the employee has earned at the current level. */
export const earnedRating = ({
  role,
  init_rating,
  current_level,
  current_rating,
}: Pick<HiredEmployee, 'role' | 'init_rating' | 'current_level' | 'current_rating'>): EmployeeLicenceRating | null =>
  init_rating && ratingLadder(role).includes(init_rating)
    ? getUnlockedRating(init_rating, current_level, role, current_rating ?? init_rating)
    : current_rating;

/** Returns the pilot rating that an aircraft needs, or null when no rating allows it. */
export const categoryToRequiredRating = (
  category: string,
  engineCount?: number | null,
  size?: string | null,
): PilotLicenceRating | null => {
  switch (category) {
    case 'Single Piston':
      return 'Single';
    case 'Multi Piston':
      return 'Multi';
    case 'Turboprop':
      if (!engineCount || engineCount < 1 || !Number.isInteger(engineCount)) return null;
      return engineCount === 1 ? 'Single' : 'Multi';
    case 'Jet':
      return 'Jet';
    case 'Airliner':
      return size === 'heavy' ? 'Heavy' : 'Airliner';
    default:
      return null;
  }
};

export const canPilotFly = (
  rating: string | null | undefined,
  category: string,
  engineCount?: number | null,
  size?: string | null,
): boolean => {
  const required = categoryToRequiredRating(category, engineCount, size);
  if (!required) return false;
  const ladder: readonly (string | null | undefined)[] = PILOT_RATING_ORDER;
  return ladder.indexOf(rating) >= ladder.indexOf(required);
};
