/** Grades all landings of the player's career with one letter. */

export type OverallGrade = '—' | 'S' | 'A' | 'B' | 'C' | 'D';

/** Returns the grade for the average vertical speed at the touchdown, in feet per minute. */
export const getOverallGrade = (totalLandingFpm: number, landingCount: number): OverallGrade => {
  if (landingCount === 0) return '—';
  const average = totalLandingFpm / landingCount;
  if (average <= 150) return 'S';
  if (average <= 250) return 'A';
  if (average <= 400) return 'B';
  return average <= 600 ? 'C' : 'D';
};
