/** How much the company can borrow, and what a loan costs it. */
import { floorDollars } from '../roundAndFormatDollars.ts';
import { getLoanInterestRate, getReputationGrade, type ReputationGrade } from './reputation.ts';

/** The share of its net assets that a company can owe, by its reputation. */
const LOAN_MULTIPLIER: Readonly<Record<ReputationGrade, number>> = { C: 0.5, B: 0.6, A: 0.8, S: 1 };

/** Amounts are in whole dollars. */
export interface LoanTerms {
  readonly grade: ReputationGrade;
  readonly aircraftAssetValue: number;
  /** Cash and aircraft, before the loan is subtracted. */
  readonly totalAssets: number;
  readonly netAssets: number;
  readonly multiplier: number;
  /** The most that the company can owe, including its current loan. */
  readonly totalLimit: number;
  readonly maxAdditional: number;
  /** The interest for a week, as a fraction of the loan. */
  readonly weeklyInterestRate: number;
  readonly weeklyInterest: number;
}

export const calcLocalLoanTerms = (
  balance: number,
  aircraftAssetValue: number,
  loanAmount: number,
  reputation: number,
): LoanTerms => {
  const grade = getReputationGrade(reputation);
  const multiplier = LOAN_MULTIPLIER[grade];
  const totalAssets = balance + aircraftAssetValue;
  const netAssets = Math.max(0, totalAssets - loanAmount);
  const totalLimit = floorDollars(netAssets * multiplier);
  const weeklyInterestRate = getLoanInterestRate(grade);
  return {
    grade,
    aircraftAssetValue,
    totalAssets,
    netAssets,
    multiplier,
    totalLimit,
    maxAdditional: Math.max(0, totalLimit - loanAmount),
    weeklyInterestRate,
    weeklyInterest: loanAmount > 0 ? Math.round(loanAmount * weeklyInterestRate) : 0,
  };
};
