/** Lists an employee's skills. The player can have one of them replaced, and the highest tier adds a bonus skill. */
import type { EmployeeGrade, EmployeeSkill, HiredEmployeeRow, MasterEmployee } from '../rules/records/staff.ts';
import { HIGHEST_PROMOTION_TIER, NEXT_SKILL_GRADE } from '../rules/staff/promotion.ts';
import { passiveSkillIds, type SkillTable } from './skills.ts';

/** Returns the employee's skill in this slot. `id` is the catalogue's skill for the slot, or null for the bonus slot. */
export type SkillInSlotFinder = (
  slot: number,
  id: string | null,
) => { readonly id: string | null; readonly grade?: EmployeeGrade };

const bonusSlot = 5;

export const listEmployeeSkills = (
  known: MasterEmployee,
  table: SkillTable,
  { role, enhancement_tier }: Pick<HiredEmployeeRow, 'role' | 'enhancement_tier'>,
  resolveSlotSkill: SkillInSlotFinder,
): EmployeeSkill[] => {
  const own = [known.skill_1, known.skill_2, known.skill_3, known.skill_4];
  const slots: { slot: number; id: string | null; grade?: EmployeeGrade }[] = [
    { slot: 0, id: passiveSkillIds[role] },
    ...own.map((id, i) => ({ slot: i + 1, ...resolveSlotSkill(i + 1, id) })),
  ];
  if (enhancement_tier >= HIGHEST_PROMOTION_TIER) slots.push({ slot: bonusSlot, ...resolveSlotSkill(bonusSlot, null) });
  return slots.flatMap(({ slot, id, grade }) => {
    const skill = table.get(id ?? '');
    return skill ? [{ slot, ...skill, ...(grade && { enhancement_grade: grade }) }] : [];
  });
};

export type ServerSkillFields = Pick<
  HiredEmployeeRow,
  'grade' | 'swap_slot_skill_id' | 'swap_slot_original_skill_id' | 'bonus_skill_id'
>;

/**
 * Takes each slot's skill from the server's data. The bonus skill, and a skill that has replaced another one, are one grade above
 * the employee's grade, but at most SSR.
 */
export const createSkillInSlotFinder = (hired: ServerSkillFields): SkillInSlotFinder => {
  const { swap_slot_skill_id: swappedIn, swap_slot_original_skill_id: swappedOut, bonus_skill_id } = hired;
  const grade = NEXT_SKILL_GRADE[hired.grade] ?? 'R';
  // The new skill is chosen at random, and might be the old one again. It still counts as replaced, since the player has paid.
  const isSwapped = (id: string | null): boolean => Boolean(swappedIn && id && id === swappedOut);
  return (slot, id) => {
    if (slot === bonusSlot) return { id: isSwapped(bonus_skill_id) ? swappedIn : bonus_skill_id, grade };
    return isSwapped(id) ? { id: swappedIn, grade } : { id };
  };
};
