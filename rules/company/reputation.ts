/** The company's reputation, 0 to 100: how it changes, its grade, and what loans cost at that. */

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

/** The better known a company is, the less each success adds. */
const gainFactors = [
  [30, 1],
  [40, 0.5],
  [50, 0.3],
  [60, 0.25],
] as const;

/** `flat`: a gain counts whole. */
export const reputationAfter = (reputation: number, change: number, { flat = false } = {}): number => {
  const factor = change > 0 && !flat ? (gainFactors.find(([limit]) => reputation <= limit)?.[1] ?? 0.2) : 1;
  return Math.min(100, Math.max(0, reputation + change * factor));
};

interface Week {
  /** After all is paid. */
  readonly balance: number;
  readonly salaries: number;
  readonly hasLoan: boolean;
}

/** What people think of the company after its weekly settlement. */
export const weeklyReputation = ({ balance, salaries, hasLoan }: Week): number => {
  if (balance < 0) return hasLoan ? -5 : 0;
  return salaries > 0 ? 1 : 0;
};
