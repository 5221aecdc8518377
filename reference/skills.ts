/** The skills of the staff: one table for each role. */
import type { Database } from 'better-sqlite3';
import type { EmployeeRole, EmployeeSkill } from '../rules/records/staff.ts';
import { decodeSqlText } from './databaseTextDecoding.ts';

type SkillRow = Readonly<{
  id: string;
  name_kr: string;
  name_ingame: string | null;
  name_jp: string | null;
  val_c: number | null;
  val_r: number | null;
  val_sr: number | null;
  val_ssr: number | null;
  val_cap: number | null;
}>;

/** The skills of a role by id, without the slot in which an employee has them. */
export type SkillTable = ReadonlyMap<string, Omit<EmployeeSkill, 'slot'>>;

export const skillTableNames: Readonly<Record<EmployeeRole, string>> = {
  PILOT: 'pilot_skills',
  DISPATCHER: 'dispatcher_skills',
  MECHANIC: 'mechanic_skills',
  HR: 'hr_skills',
};

/** The skill that every employee of the role has. */
export const passiveSkillIds: Readonly<Record<EmployeeRole, string>> = {
  PILOT: 'P0P',
  DISPATCHER: 'D0P',
  MECHANIC: 'M0P',
  HR: 'H0P',
};

/**
 * Returns null for a role that exists only in older catalogues. A missing table counts as empty, but for pilots it is an error.
 */
export const readSkillTable = (db: Database, role: EmployeeRole): SkillTable | null => {
  const name = Object.hasOwn(skillTableNames, role) ? skillTableNames[role] : null;
  if (!name) return null;
  const exists = db.prepare("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = ?").get(name);
  if (!exists && role !== 'PILOT') return new Map();
  const rows = db
    .prepare<[], SkillRow>(`SELECT id, name_kr, name_ingame, name_jp, val_c, val_r, val_sr, val_ssr, val_cap FROM ${name}`)
    .all();
  return new Map(rows.map((row) => [row.id, toSkill(row)]));
};

const toSkill = ({ id, name_kr, name_ingame, name_jp, ...values }: SkillRow): Omit<EmployeeSkill, 'slot'> => ({
  name: decodeSqlText(name_kr),
  ...(name_ingame && { name_ingame: decodeSqlText(name_ingame) }),
  ...(name_jp && { name_jp: decodeSqlText(name_jp) }),
  description: '',
  value: 0,
  skill_id: id,
  ...values,
});
