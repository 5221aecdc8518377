import { expect, test } from 'vitest';
import type { EmployeeGrade } from '../records/staff.ts';
import {
  canSwapSkill,
  canUpgradeTier,
  canUpgradeTierWithManual,
  getBonusSkillCandidates,
  getGradeBadgeColorKey,
  getTierUpgradeManualCost,
} from './promotion.ts';

test.each<[grade: EmployeeGrade, discount: number, manuals: number]>([
  ['SSR', 0, 100],
  ['R', 0.05, 29],
  ['C', 0.25, 8],
  ['C', 1.2, 0],
])('the promotion of an employee of grade %s at a discount of %f takes %i training manuals', (grade, discount, manuals) => {
  expect(getTierUpgradeManualCost(grade, discount)).toBe(manuals);
  expect(canUpgradeTierWithManual(manuals, grade, discount)).toBe(true);
  expect(canUpgradeTierWithManual(manuals - 1, grade, discount)).toBe(false);
});

test('each promotion of an employee takes more duplicate cards than the previous one', () => {
  const fewestCards = (tier: number) =>
    Array.from({ length: 20 }, (_, cards) => cards).find((cards) => canUpgradeTier(cards, tier));
  expect([1, 2, 3, 4].map(fewestCards)).toEqual([1, 3, 5, 10]);
});

test.each([
  [500, 500, 4, true],
  [499, 500, 4, false],
  [500, 500, 3, false],
  [500, 1.5, 4, false],
  [500, -1, 4, false],
  [500, null, 4, false],
])(
  'a skill can be swapped only at the highest promotion tier and with enough money (balance: %i, price: %s, tier: %i, allowed: %s)',
  (balance, cost, tier, allowed) => {
    expect(canSwapSkill(balance, cost, tier)).toBe(allowed);
  },
);

test('an employee can get bonus skills of every grade up to the one above their own, but none without an effect', () => {
  expect(getBonusSkillCandidates('HR', 'C', ['H04', 'H0P'])).toEqual(['H07', 'H08', 'H09', 'H11']);
  // P16 is offered only to employees of grade SR or SSR.
  expect(getBonusSkillCandidates('PILOT', 'R')).not.toContain('P16');
  expect(getBonusSkillCandidates('PILOT', 'R')).toHaveLength(23);
  expect(getBonusSkillCandidates('PILOT', 'SR')).toHaveLength(24);
});

test('the badge of an employee at the highest promotion tier has the colour of the next grade', () => {
  expect([getGradeBadgeColorKey('R', false), getGradeBadgeColorKey('R', true), getGradeBadgeColorKey('SSR', true)]).toEqual([
    'R',
    'SR',
    'SSR',
  ]);
});
