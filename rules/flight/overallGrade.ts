/** The player's landings of a whole career in one letter. */

export type OverallGrade = '—' | 'S' | 'A' | 'B' | 'C' | 'D';

/** By the average rate of descent at touchdown, in feet per minute. */
export const getOverallGrade = (totalLandingFpm: number, landingCount: number): OverallGrade => {
  if (landingCount === 0) return '—';
  const average = totalLandingFpm / landingCount;
  if (average <= 150) return 'S';
  if (average <= 250) return 'A';
  if (average <= 400) return 'B';
  return average <= 600 ? 'C' : 'D';
};
