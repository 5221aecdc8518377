/**
 * The save holds a copy of each employee's skills. This file updates their names and values from the catalogue. If the player has
 * swapped a skill for another one, the new skill stays, with its grade.
 */
import type { Database } from 'better-sqlite3';
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import { passiveSkillIds } from '../../reference/skills.ts';
import {
  createSkillInSlotFinder,
  listEmployeeSkills,
  type ServerSkillFields,
  type SkillInSlotFinder,
} from '../../reference/staffSkills.ts';
import type { EmployeeRole, EmployeeSkill, HiredEmployeeRow } from '../../rules/records/staff.ts';
import { runOnCompatibleSlots } from './runFixOnCompatibleSaves.ts';
import type { SaveDatabaseAccess } from './saveDatabaseAccess.ts';
import { ensureHiredEmployeesSchema } from './schema/hiredEmployees.ts';

type Catalogue = Pick<ReferenceQueries, 'employees'>;
type StoredSkills = Pick<HiredEmployeeRow, 'employee_id' | 'role' | 'skills' | 'enhancement_tier'>;
type LinkedSkills = StoredSkills & ServerSkillFields & Pick<HiredEmployeeRow, 'server_instance_id'>;

/** Returns the employee's skills as JSON. If the catalogue doesn't know the employee, the stored skills stay as they are. */
export const rebuildSkillsFromMaster = (catalogue: Catalogue, hired: LinkedSkills): string => {
  const stored = hired.skills || '[]';
  try {
    // `employees` is read within the `try`, because this opens a file that may be missing.
    const { employees } = catalogue;
    const known = employees.getById(hired.employee_id);
    const table = employees.getSkillTable(hired.role);
    if (!known || table?.size === 0) return stored;
    if (!table) return '[]';
    const resolve = hired.server_instance_id ? createSkillInSlotFinder(hired) : createStoredSkillResolver(hired.skills);
    return JSON.stringify(listEmployeeSkills(known, table, hired, resolve));
  } catch (error) {
    console.error('[rebuildSkillsFromMaster] error for', hired.employee_id, error);
    return stored;
  }
};

/**
 * Keeps the stored skill of a slot if it differs from the one in the catalogue, because the player must have swapped the skill.
 */
const createStoredSkillResolver = (skills: string | null): SkillInSlotFinder => {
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
    // If the list is damaged, it holds nothing that could be kept.
    return [];
  }
};

/** The roles whose skills are updated when the program starts. Those of pilots stay as they are stored. */
type SyncedRole = Exclude<EmployeeRole, 'PILOT'>;
const syncLabels: Readonly<Record<SyncedRole, string>> = {
  HR: 'HR skills sync',
  DISPATCHER: 'D0P skills sync',
  MECHANIC: 'M0P skills sync',
};
export const rolesToSyncWithCatalogue = Object.keys(syncLabels) as readonly SyncedRole[];

/**
 * Updates the skills of all employees with this role. To be called when the program starts, before the save is opened. A failure
 * is only logged.
 */
export const syncStaffSkillsWithCatalogue = (
  { openSlotGameStateDb }: Pick<SaveDatabaseAccess, 'openSlotGameStateDb'>,
  catalogue: Catalogue,
  role: SyncedRole,
): void => {
  const label = syncLabels[role];
  try {
    const { employees } = catalogue;
    const table = employees.getSkillTable(role);
    const passive = table?.get(passiveSkillIds[role]);
    if (!table || !passive) return;
    const rebuild = (hired: StoredSkills): EmployeeSkill[] | null => {
      if (role !== 'HR') {
        const others = parseSkills(hired.skills).filter(({ skill_id }) => skill_id !== passive.skill_id);
        return [{ slot: 0, ...passive }, ...others];
      }
      const known = employees.getById(hired.employee_id);
      return known && listEmployeeSkills(known, table, hired, createStoredSkillResolver(hired.skills));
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
