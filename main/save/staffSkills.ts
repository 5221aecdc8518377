/**
 * The save keeps a copy of each employee's skills. Names and values follow the catalogue; a skill that was swapped in
 * stays, with the grade that it brought.
 */
import type { Database } from 'better-sqlite3';
import type { Reference } from '../../reference/reference.ts';
import { passiveSkillIds, type SkillTable } from '../../reference/skills.ts';
import type { EmployeeGrade, EmployeeSkill, HiredEmployeeRow, MasterEmployee } from '../../rules/records/staff.ts';
import { NEXT_SKILL_GRADE } from '../../rules/staff/promotion.ts';
import { runOnCompatibleSlots } from './compatibleSlots.ts';
import type { SaveStore } from './saveStore.ts';
import { ensureHiredEmployeesSchema } from './schema/hiredEmployees.ts';

type Catalogue = Pick<Reference, 'employees'>;
type StoredSkills = Pick<HiredEmployeeRow, 'employee_id' | 'role' | 'skills' | 'enhancement_tier'>;
type ServerSkills = Pick<
  HiredEmployeeRow,
  'grade' | 'server_instance_id' | 'swap_slot_skill_id' | 'swap_slot_original_skill_id' | 'bonus_skill_id'
>;

/** What a slot holds where the catalogue, or the server for the bonus, says `id`. */
type ResolveSlotSkill = (slot: number, id: string | null) => { readonly id: string | null; readonly grade?: EmployeeGrade };

const bonusSlot = 5;

/** Gives the list as JSON. What the catalogue doesn't know stays as it is stored. */
export const rebuildSkillsFromMaster = ({ employees }: Catalogue, hired: StoredSkills & ServerSkills): string => {
  const stored = hired.skills || '[]';
  try {
    const known = employees.getById(hired.employee_id);
    const table = employees.getSkillTable(hired.role);
    if (!known || table?.size === 0) return stored;
    if (!table) return '[]';
    const resolve = hired.server_instance_id ? trustServer(hired) : trustStoredList(hired.skills);
    return JSON.stringify(buildSkills(known, table, hired, resolve));
  } catch (error) {
    console.error('[rebuildSkillsFromMaster] error for', hired.employee_id, error);
    return stored;
  }
};

const buildSkills = (
  known: MasterEmployee,
  table: SkillTable,
  { role, enhancement_tier }: StoredSkills,
  resolveSlotSkill: ResolveSlotSkill,
): EmployeeSkill[] => {
  const own = [known.skill_1, known.skill_2, known.skill_3, known.skill_4];
  const slots: { slot: number; id: string | null; grade?: EmployeeGrade }[] = [
    { slot: 0, id: passiveSkillIds[role] },
    ...own.map((id, i) => ({ slot: i + 1, ...resolveSlotSkill(i + 1, id) })),
  ];
  if (enhancement_tier >= 4) slots.push({ slot: bonusSlot, ...resolveSlotSkill(bonusSlot, null) });
  return slots.flatMap(({ slot, id, grade }) => {
    const skill = table.get(id ?? '');
    return skill ? [{ slot, ...skill, ...(grade && { enhancement_grade: grade }) }] : [];
  });
};

/** The server says which skill was swapped, and for which. */
const trustServer = (hired: ServerSkills): ResolveSlotSkill => {
  const { swap_slot_skill_id: swappedIn, swap_slot_original_skill_id: swappedOut, bonus_skill_id } = hired;
  const grade = NEXT_SKILL_GRADE[hired.grade] ?? 'R';
  const swap = (id: string | null) => (swappedIn && id && id === swappedOut ? swappedIn : id);
  return (slot, id) => {
    if (slot === bonusSlot) return { id: swap(bonus_skill_id), grade };
    const current = swap(id);
    return current === id ? { id } : { id: current, grade };
  };
};

/** Of an employee whom only this save knows: whatever differs from the catalogue was swapped. */
const trustStoredList = (skills: string | null): ResolveSlotSkill => {
  const stored = new Map(parseSkills(skills).map((skill) => [skill.slot, skill]));
  return (slot, id) => {
    const { skill_id, enhancement_grade } = stored.get(slot) ?? {};
    return skill_id && skill_id !== id ? { id: skill_id, grade: enhancement_grade } : { id };
  };
};

const parseSkills = (json: string | null): EmployeeSkill[] => {
  try {
    const list: unknown = JSON.parse(json || '[]');
    return Array.isArray(list) ? list.filter((skill) => typeof skill === 'object' && skill !== null) : [];
  } catch {
    // A damaged list holds nothing that could be kept.
    return [];
  }
};

const syncLabels = { HR: 'HR skills sync', DISPATCHER: 'D0P skills sync', MECHANIC: 'M0P skills sync' } as const;

/** At the start, before the save is opened. The start goes on when it fails. */
export const syncStaffSkills = (
  { openSlotGameStateDb }: Pick<SaveStore, 'openSlotGameStateDb'>,
  { employees }: Catalogue,
  role: keyof typeof syncLabels,
): void => {
  const label = syncLabels[role];
  try {
    const table = employees.getSkillTable(role);
    const passive = table?.get(passiveSkillIds[role]);
    if (!table || !passive) return;
    const rebuild = (hired: StoredSkills): EmployeeSkill[] | null => {
      if (role !== 'HR') {
        const others = parseSkills(hired.skills).filter(({ skill_id }) => skill_id !== passive.skill_id);
        return [{ slot: 0, ...passive }, ...others];
      }
      const known = employees.getById(hired.employee_id);
      return known && buildSkills(known, table, hired, trustStoredList(hired.skills));
    };
    runOnCompatibleSlots({ label, slots: [1], openSlotDb: openSlotGameStateDb, run: (db) => updateSkills(db, role, rebuild) });
  } catch (error) {
    console.error(`[Migration] ${label}:`, error);
  }
};

const updateSkills = (db: Database, role: string, rebuild: (hired: StoredSkills) => EmployeeSkill[] | null): void => {
  ensureHiredEmployeesSchema(db);
  const staff = db.prepare<[string], HiredEmployeeRow>('SELECT * FROM hired_employees WHERE role = ?').all(role);
  const update = db.prepare('UPDATE hired_employees SET skills = ? WHERE hired_id = ?');
  for (const hired of staff) {
    const skills = rebuild(hired);
    if (skills) update.run(JSON.stringify(skills), hired.hired_id);
  }
};
