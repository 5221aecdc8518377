/** Computes what a skill is worth at the employee's grade, level and promotion tier. */
import type { EmployeeGrade, EmployeeSkill, HiredEmployee } from '../records/staff.ts';
import { HIGHEST_PROMOTION_TIER } from './promotion.ts';
import { type GradeEnhancement, getSkillEnhancement, type SkillEnhancement } from './skillEffectsByGrade.ts';

/** A skill's value at level 50 is its value at level 1, plus 1.4 times what the next promotion would add. */
const TIER_CAP_MULTIPLIER = 1.4;

const round4 = (value: number): number => Math.round(value * 10_000) / 10_000;

const betweenLevels = (atLevel1: number, atLevel50: number, level: number): number =>
  atLevel1 + ((atLevel50 - atLevel1) * (Math.min(50, Math.max(1, level)) - 1)) / 49;

const levelOneValue = (row: GradeEnhancement, tier: number): number => {
  const deltas = [row.tier1Delta, row.tier2Delta, row.tier3Delta, row.tier4Delta];
  return round4(deltas.slice(0, tier).reduce((sum, delta) => sum + delta, row.baseValue));
};

/** Returns the value at level 1, or 0 for a grade at which the skill doesn't exist. */
const getTierBaseValue = ({ grades }: SkillEnhancement, grade: EmployeeGrade, tier: number): number => {
  const row = grades[grade];
  return row ? levelOneValue(row, tier) : 0;
};

/** Returns the value at level 50, or 0 for a grade at which the skill doesn't exist. */
export const getTierCap50 = ({ grades }: SkillEnhancement, grade: EmployeeGrade, tier: number): number => {
  const row = grades[grade];
  if (!row) return 0;
  if (tier === HIGHEST_PROMOTION_TIER) return row.tier4Cap50;
  const value = levelOneValue(row, tier);
  return round4(value + (levelOneValue(row, tier + 1) - value) * TIER_CAP_MULTIPLIER);
};

const getSkillValueAtLevel = (enhancement: SkillEnhancement, grade: EmployeeGrade, tier: number, level: number): number =>
  round4(betweenLevels(getTierBaseValue(enhancement, grade, tier), getTierCap50(enhancement, grade, tier), level));

type SkillValues = Pick<EmployeeSkill, 'skill_id' | 'val_c' | 'val_r' | 'val_sr' | 'val_ssr' | 'val_cap' | 'enhancement_grade'>;

/**
 * Returns the value of a skill that isn't in `skillEffectsByGrade.ts`. It is computed from the skill's own fields, such as
 * `val_c`, and doesn't depend on the promotion tier.
 */
const calcEmployeeSkillValue = (skill: SkillValues, grade: EmployeeGrade, level: number): number => {
  const start = { C: skill.val_c, R: skill.val_r, SR: skill.val_sr, SSR: skill.val_ssr }[grade];
  return typeof start === 'number' ? Math.round(betweenLevels(start, skill.val_cap ?? 0, level) * 100) / 100 : 0;
};

export const calcEmployeeSkillValueTiered = (
  role: string,
  skill: SkillValues,
  grade: EmployeeGrade,
  level: number,
  tier = 0,
): number => {
  const enhancement = skill.skill_id ? getSkillEnhancement(role, skill.skill_id) : null;
  return enhancement
    ? getSkillValueAtLevel(enhancement, skill.enhancement_grade ?? grade, tier, level)
    : calcEmployeeSkillValue(skill, grade, level);
};

/** The fields of an employee that decide how much a skill is worth. */
export type SkilledEmployee = Pick<HiredEmployee, 'role' | 'grade' | 'current_level' | 'skills'> & {
  readonly enhancement_tier?: number;
};

const findSkill = ({ skills }: SkilledEmployee, skillId: string): EmployeeSkill | undefined =>
  skills.find(({ skill_id }) => skill_id === skillId);

/** Returns the value of the employee's skill with this id, or 0 when the employee doesn't have it. */
export const employeeSkillValue = (employee: SkilledEmployee, skillId: string): number => {
  const { role, grade, current_level, enhancement_tier } = employee;
  const skill = findSkill(employee, skillId);
  return skill ? calcEmployeeSkillValueTiered(role, skill, grade, current_level, enhancement_tier) : 0;
};

/** Works like `employeeSkillValue`, but returns 0 for a skill without `val_cap`. */
export const scaledSkillValue = (employee: SkilledEmployee, skillId: string): number =>
  typeof findSkill(employee, skillId)?.val_cap === 'number' ? employeeSkillValue(employee, skillId) : 0;
