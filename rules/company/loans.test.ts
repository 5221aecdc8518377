import { expect, test } from 'vitest';
import { calcLocalLoanTerms } from './loans.ts';

test("a company's reputation decides which share of its net assets it can borrow", () => {
  expect(calcLocalLoanTerms(100_000, 200_000, 50_000, 45)).toEqual({
    grade: 'B',
    aircraftAssetValue: 200_000,
    totalAssets: 300_000,
    netAssets: 250_000,
    multiplier: 0.6,
    totalLimit: 150_000,
    maxAdditional: 100_000,
    weeklyInterestRate: 0.09,
    weeklyInterest: 4_500,
  });
});

test.each([
  [39.9, 0, 50_000, 0],
  [40, 0, 60_000, 0],
  [80, 0, 80_000, 0],
  [90, 0, 100_000, 0],
  // The net assets are 99,975. Half of them, less the loan of 25, can still be borrowed.
  [0, 25, 49_962, 3],
  [90, 60_000, 0, 3_600],
  [90, 150_000, 0, 9_000],
])(
  'with 100,000 dollars in cash, a reputation of %d and a loan of %d dollars, a company can borrow %d dollars more, and pays %d dollars of interest a week',
  (reputation, loan, more, interest) => {
    expect(calcLocalLoanTerms(100_000, 0, loan, reputation)).toMatchObject({ maxAdditional: more, weeklyInterest: interest });
  },
);
