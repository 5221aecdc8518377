/** The company's reputation as a grade, and what loans cost at it. */

export type ReputationGrade = 'S' | 'A' | 'B' | 'C';

export const REPUTATION_COLORS: Readonly<Record<ReputationGrade, string>> = {
  S: '#f5c518',
  A: '#e67e22',
  B: '#4a90d9',
  C: '#8ba0b8',
};

export const getReputationGrade = (reputation: number): ReputationGrade => {
  if (reputation >= 90) return 'S';
  if (reputation >= 80) return 'A';
  return reputation >= 40 ? 'B' : 'C';
};

const weeklyInterest: Readonly<Record<ReputationGrade, number>> = { S: 0.06, A: 0.08, B: 0.09, C: 0.1 };

/** The share of the loan that is due each week. */
export const getLoanInterestRate = (grade: ReputationGrade): number => weeklyInterest[grade];
