/** Which skills an employee has: the catalogue's, one that may have been swapped, and the bonus of the last tier. */
import type { EmployeeGrade, EmployeeSkill, HiredEmployeeRow, MasterEmployee } from '../rules/records/staff.ts';
import { LAST_TIER, NEXT_SKILL_GRADE } from '../rules/staff/promotion.ts';
import { passiveSkillIds, type SkillTable } from './skills.ts';

/** What a slot holds where the catalogue says `id`, which is null for the bonus. */
export type ResolveSlotSkill = (
  slot: number,
  id: string | null,
) => { readonly id: string | null; readonly grade?: EmployeeGrade };

const bonusSlot = 5;

export const buildSkills = (
  known: MasterEmployee,
  table: SkillTable,
  { role, enhancement_tier }: Pick<HiredEmployeeRow, 'role' | 'enhancement_tier'>,
  resolveSlotSkill: ResolveSlotSkill,
): EmployeeSkill[] => {
  const own = [known.skill_1, known.skill_2, known.skill_3, known.skill_4];
  const slots: { slot: number; id: string | null; grade?: EmployeeGrade }[] = [
    { slot: 0, id: passiveSkillIds[role] },
    ...own.map((id, i) => ({ slot: i + 1, ...resolveSlotSkill(i + 1, id) })),
  ];
  if (enhancement_tier >= LAST_TIER) slots.push({ slot: bonusSlot, ...resolveSlotSkill(bonusSlot, null) });
  return slots.flatMap(({ slot, id, grade }) => {
    const skill = table.get(id ?? '');
    return skill ? [{ slot, ...skill, ...(grade && { enhancement_grade: grade }) }] : [];
  });
};

export type ServerSkills = Pick<
  HiredEmployeeRow,
  'grade' | 'swap_slot_skill_id' | 'swap_slot_original_skill_id' | 'bonus_skill_id'
>;

/** The server says which skill was swapped, and for which. That one and the bonus bring the next higher grade. */
export const trustServer = (hired: ServerSkills): ResolveSlotSkill => {
  const { swap_slot_skill_id: swappedIn, swap_slot_original_skill_id: swappedOut, bonus_skill_id } = hired;
  const grade = NEXT_SKILL_GRADE[hired.grade] ?? 'R';
  // The draw may have brought the very skill back that was given away: it was paid for all the same.
  const isSwapped = (id: string | null): boolean => Boolean(swappedIn && id && id === swappedOut);
  return (slot, id) => {
    if (slot === bonusSlot) return { id: isSwapped(bonus_skill_id) ? swappedIn : bonus_skill_id, grade };
    return isSwapped(id) ? { id: swappedIn, grade } : { id };
  };
};
