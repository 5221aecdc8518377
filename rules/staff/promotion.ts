/** Promotion tiers, 0 to 4: what they take, and what the fourth one opens. */
import { type EmployeeGrade, type EmployeeRole, employeeGrades, type HiredEmployee } from '../records/staff.ts';
import { getEnhancementTable } from './skillTables.ts';

export const GRADE_ORDER: readonly EmployeeGrade[] = employeeGrades;
export const NEXT_SKILL_GRADE: Readonly<Record<EmployeeGrade, EmployeeGrade>> = { C: 'R', R: 'SR', SR: 'SSR', SSR: 'SSR' };

/** It brings the bonus skill. */
export const LAST_TIER = 4;

/** Duplicate cards, by the tier to reach. */
const TIER_UPGRADE_CARD_COST: readonly number[] = [0, 1, 3, 5, 10];
/** Training manuals for any promotion. */
const TIER_UPGRADE_MANUAL_COST: Readonly<Record<EmployeeGrade, number>> = { C: 10, R: 30, SR: 50, SSR: 100 };

export const getTierUpgradeCardCost = (tier: number): number => TIER_UPGRADE_CARD_COST[tier] ?? 0;

export const canUpgradeTier = (cards: number, targetTier: number): boolean => cards >= getTierUpgradeCardCost(targetTier);

/** `discount` is the company's value of the HR skill H10. */
export const getTierUpgradeManualCost = (grade: EmployeeGrade, discount = 0): number =>
  Math.max(0, Math.round(TIER_UPGRADE_MANUAL_COST[grade] * (1 - discount)));

export const canUpgradeTierWithManual = (manuals: number, grade: EmployeeGrade, discount = 0): boolean =>
  manuals >= getTierUpgradeManualCost(grade, discount);

/** The price comes from the server, or hasn't come yet. */
export const canSwapSkill = (balance: number, quotedCost: number | null | undefined, tier: number): boolean =>
  tier === LAST_TIER &&
  typeof quotedCost === 'number' &&
  Number.isSafeInteger(quotedCost) &&
  quotedCost >= 0 &&
  balance >= quotedCost;

/** An employee of the last tier wears the colour of the next grade. */
export const getGradeBadgeColorKey = (grade: EmployeeGrade, tier4Reached: boolean): EmployeeGrade =>
  tier4Reached ? NEXT_SKILL_GRADE[grade] : grade;

/** The skills that may take a slot at the last tier: all that occur up to the grade above the employee's. */
export const getBonusSkillCandidates = (
  role: EmployeeRole,
  grade: EmployeeGrade,
  excludedIds: readonly string[] = [],
): string[] => {
  const allowed = GRADE_ORDER.slice(0, GRADE_ORDER.indexOf(NEXT_SKILL_GRADE[grade]) + 1);
  return Object.values(getEnhancementTable(role))
    .filter(({ skillId, grades }) => {
      // Reputation for every mission is for the best alone, although lower grades have values for it.
      const offered = skillId === 'P16' ? allowed.filter((each) => each === 'SSR') : allowed;
      return offered.some((each) => grades[each]) && !excludedIds.includes(skillId);
    })
    .map(({ skillId }) => skillId);
};

/** By cards or by manuals; what it costs the company, the server tells only when asked. */
export const isEmployeePromotable = (
  { enhancement_tier, dup_cards, grade }: Pick<HiredEmployee, 'enhancement_tier' | 'dup_cards' | 'grade'>,
  manuals: number,
): boolean =>
  enhancement_tier < LAST_TIER && (canUpgradeTier(dup_cards, enhancement_tier + 1) || canUpgradeTierWithManual(manuals, grade));
