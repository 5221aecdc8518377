/** What an employee's skill is worth at his grade, level and promotion tier. */
import type { EmployeeGrade, EmployeeSkill, HiredEmployee } from '../records/staff.ts';
import { LAST_TIER } from './promotion.ts';
import { type GradeEnhancement, getSkillEnhancement, type SkillEnhancement } from './skillTables.ts';

/** Part of the step to the next tier that an employee covers by rising from level 1 to 50. */
const TIER_CAP_MULTIPLIER = 1.4;

const round4 = (value: number): number => Math.round(value * 10_000) / 10_000;

const betweenLevels = (atLevel1: number, atLevel50: number, level: number): number =>
  atLevel1 + ((atLevel50 - atLevel1) * (Math.min(50, Math.max(1, level)) - 1)) / 49;

const levelOneValue = (row: GradeEnhancement, tier: number): number => {
  const deltas = [row.tier1Delta, row.tier2Delta, row.tier3Delta, row.tier4Delta];
  return round4(deltas.slice(0, tier).reduce((sum, delta) => sum + delta, row.baseValue));
};

/** The value at level 1. A grade at which the skill doesn't occur gives 0, here and below. */
const getTierBaseValue = ({ grades }: SkillEnhancement, grade: EmployeeGrade, tier: number): number => {
  const row = grades[grade];
  return row ? levelOneValue(row, tier) : 0;
};

/** The value at level 50. */
export const getTierCap50 = ({ grades }: SkillEnhancement, grade: EmployeeGrade, tier: number): number => {
  const row = grades[grade];
  if (!row) return 0;
  if (tier === LAST_TIER) return row.tier4Cap50;
  const value = levelOneValue(row, tier);
  return round4(value + (levelOneValue(row, tier + 1) - value) * TIER_CAP_MULTIPLIER);
};

const getSkillValueAtLevel = (enhancement: SkillEnhancement, grade: EmployeeGrade, tier: number, level: number): number =>
  round4(betweenLevels(getTierBaseValue(enhancement, grade, tier), getTierCap50(enhancement, grade, tier), level));

type SkillValues = Pick<EmployeeSkill, 'skill_id' | 'val_c' | 'val_r' | 'val_sr' | 'val_ssr' | 'val_cap' | 'enhancement_grade'>;

/** For skills without a place in the tables: the catalogue's own values, which know no tiers. */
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

/** What the rules read of an employee whose skills they weigh. */
export type SkilledEmployee = Pick<HiredEmployee, 'role' | 'grade' | 'current_level' | 'skills'> & {
  readonly enhancement_tier?: number;
};

const findSkill = ({ skills }: SkilledEmployee, skillId: string): EmployeeSkill | undefined =>
  skills.find(({ skill_id }) => skill_id === skillId);

/** The value of the employee's first skill with this id, 0 without one. */
export const employeeSkillValue = (employee: SkilledEmployee, skillId: string): number => {
  const { role, grade, current_level, enhancement_tier } = employee;
  const skill = findSkill(employee, skillId);
  return skill ? calcEmployeeSkillValueTiered(role, skill, grade, current_level, enhancement_tier) : 0;
};

/** The same, but 0 for a skill without a level-50 value in the catalogue. */
export const scaledSkillValue = (employee: SkilledEmployee, skillId: string): number =>
  typeof findSkill(employee, skillId)?.val_cap === 'number' ? employeeSkillValue(employee, skillId) : 0;
