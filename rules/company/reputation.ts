/** The company's reputation from 0 to 100: how it changes, which grade it gives, and the interest on loans at that grade. */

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

/** Returns the interest for a week, as a fraction of the loan. */
export const getLoanInterestRate = (grade: ReputationGrade): number => weeklyInterest[grade];

/**
 * Each pair holds a reputation, and the factor for gains up to that reputation. The higher the reputation, the less a success
 * adds.
 */
const gainFactors = [
  [30, 1],
  [40, 0.5],
  [50, 0.3],
  [60, 0.25],
] as const;

/** Returns the new reputation. With `flat`, gains count fully. Otherwise they get smaller as the reputation rises. */
export const reputationAfterChange = (reputation: number, change: number, { flat = false } = {}): number => {
  const factor = change > 0 && !flat ? (gainFactors.find(([limit]) => reputation <= limit)?.[1] ?? 0.2) : 1;
  return Math.min(100, Math.max(0, reputation + change * factor));
};

interface Week {
  /** The balance after the weekly settlement. */
  readonly balance: number;
  readonly salaries: number;
  readonly hasLoan: boolean;
}

/** Returns how much the weekly settlement changes the reputation. */
export const weeklyReputationChange = ({ balance, salaries, hasLoan }: Week): number => {
  if (balance < 0) return hasLoan ? -5 : 0;
  return salaries > 0 ? 1 : 0;
};
