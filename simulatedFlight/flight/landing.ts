/** Decides how hard the aircraft touches down. */
import { LANDING_THRESHOLDS, LEGACY_THRESHOLDS, landingGroupForAircraft } from '../../rules/flight/landingGradeByAircraft.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { type LandingGrade, landingGrades } from '../../rules/records/mission.ts';

export interface Touchdown {
  /** Feet per minute, downwards. */
  readonly fpm: number;
  /** The highest g-force at the touchdown. */
  readonly gForce: number;
}

/** Returns a speed in the middle of the grade's range, so that strict passengers or a skilled crew don't change the grade. */
const fpmFor = (grade: LandingGrade, aircraft: CatalogueAircraft): number => {
  const group = landingGroupForAircraft(aircraft);
  const limits: readonly number[] = group ? LANDING_THRESHOLDS[group] : LEGACY_THRESHOLDS;
  const index = landingGrades.indexOf(grade);
  const gentlest = limits[index - 1] ?? 20;
  return (gentlest + (limits[index] ?? gentlest * 2)) / 2;
};

export const planTouchdown = (wish: LandingGrade | Partial<Touchdown>, aircraft: CatalogueAircraft): Touchdown => {
  const given = typeof wish === 'string' ? { fpm: fpmFor(wish, aircraft) } : wish;
  const { fpm = fpmFor('Good', aircraft) } = given;
  return { fpm, gForce: 1.05 + fpm / 600, ...given };
};
