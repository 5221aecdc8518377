/** Computes what an employee's promotion costs, and what the highest promotion tier allows. Tiers go from 0 to 4. */
import { type EmployeeGrade, type EmployeeRole, employeeGrades, type HiredEmployee } from '../records/staff.ts';
import { getEnhancementTable, idleSkillIds } from './skillEffectsByGrade.ts';

export const GRADE_ORDER: readonly EmployeeGrade[] = employeeGrades;
export const NEXT_SKILL_GRADE: Readonly<Record<EmployeeGrade, EmployeeGrade>> = { C: 'R', R: 'SR', SR: 'SSR', SSR: 'SSR' };

/** The highest promotion tier. An employee who reaches it gets a bonus skill. */
export const HIGHEST_PROMOTION_TIER = 4;

/** How many duplicate cards a promotion costs, by the tier that the employee reaches. */
const TIER_UPGRADE_CARD_COST: readonly number[] = [0, 1, 3, 5, 10];
/** How many training manuals a promotion costs, by the employee's grade. The tier doesn't matter. */
const TIER_UPGRADE_MANUAL_COST: Readonly<Record<EmployeeGrade, number>> = { C: 10, R: 30, SR: 50, SSR: 100 };

export const getTierUpgradeCardCost = (tier: number): number => TIER_UPGRADE_CARD_COST[tier] ?? 0;

export const canUpgradeTier = (cards: number, targetTier: number): boolean => cards >= getTierUpgradeCardCost(targetTier);

/** Returns how many training manuals a promotion costs. `discount` is the fraction that the HR staff's skill H10 saves. */
export const getTierUpgradeManualCost = (grade: EmployeeGrade, discount = 0): number =>
  Math.max(0, Math.round(TIER_UPGRADE_MANUAL_COST[grade] * (1 - discount)));

export const canUpgradeTierWithManual = (manuals: number, grade: EmployeeGrade, discount = 0): boolean =>
  manuals >= getTierUpgradeManualCost(grade, discount);

/**
 * Whether a skill can be swapped: only at the highest tier, and with enough money. `quotedCost` is missing until the server has
 * sent the price.
 */
export const canSwapSkill = (balance: number, quotedCost: number | null | undefined, tier: number): boolean =>
  tier === HIGHEST_PROMOTION_TIER &&
  typeof quotedCost === 'number' &&
  Number.isSafeInteger(quotedCost) &&
  quotedCost >= 0 &&
  balance >= quotedCost;

/** Returns the grade whose colour the badge gets. At the highest tier, this is the next higher grade. */
export const getGradeBadgeColorKey = (grade: EmployeeGrade, tier4Reached: boolean): EmployeeGrade =>
  tier4Reached ? NEXT_SKILL_GRADE[grade] : grade;

/**
 * Returns the skills that an employee can get at the highest tier: all that have an effect, and exist for grades up to the next
 * higher one.
 */
export const getBonusSkillCandidates = (
  role: EmployeeRole,
  grade: EmployeeGrade,
  excludedIds: readonly string[] = [],
): string[] => {
  const allowed = GRADE_ORDER.slice(0, GRADE_ORDER.indexOf(NEXT_SKILL_GRADE[grade]) + 1);
  return Object.values(getEnhancementTable(role))
    .filter(({ skillId, grades }) => {
      // P16 is offered only to employees of grade SR or SSR, although the table would also allow it for grade R.
      const offered = skillId === 'P16' ? allowed.filter((each) => each === 'SSR') : allowed;
      return offered.some((each) => grades[each]) && ![...idleSkillIds, ...excludedIds].includes(skillId);
    })
    .map(({ skillId }) => skillId);
};

/**
 * Whether there are enough duplicate cards or enough training manuals for a promotion: either will do. Only the server knows the
 * price in dollars.
 */
export const isEmployeePromotable = (
  { enhancement_tier, dup_cards, grade }: Pick<HiredEmployee, 'enhancement_tier' | 'dup_cards' | 'grade'>,
  manuals: number,
): boolean =>
  enhancement_tier < HIGHEST_PROMOTION_TIER &&
  (canUpgradeTier(dup_cards, enhancement_tier + 1) || canUpgradeTierWithManual(manuals, grade));
