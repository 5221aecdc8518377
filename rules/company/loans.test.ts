import { expect, test } from 'vitest';
import { calcLocalLoanTerms } from './loans.ts';

test('a company may owe a share of what it has beyond its loan', () => {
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
  // 100,000 less the loan, of that the half, and of that the loan again.
  [0, 25, 49_962, 3],
  [90, 60_000, 0, 3_600],
  [90, 150_000, 0, 9_000],
])('with 100,000 in cash, reputation %d and a loan of %d: %d more, at %d a week', (reputation, loan, more, interest) => {
  expect(calcLocalLoanTerms(100_000, 0, loan, reputation)).toMatchObject({ maxAdditional: more, weeklyInterest: interest });
});
