/** The skills of the staff, one table for each role, and a skill as an employee carries it. */
import type { Database } from 'better-sqlite3';
import type { EmployeeRole, EmployeeSkill } from '../rules/records/staff.ts';
import { decodeSqlText } from './decodeSqlText.ts';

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

export type SkillTable = ReadonlyMap<string, SkillRow>;

export const skillTableNames: Readonly<Record<EmployeeRole, string>> = {
  PILOT: 'pilot_skills',
  DISPATCHER: 'dispatcher_skills',
  MECHANIC: 'mechanic_skills',
  HR: 'hr_skills',
};

/** The skill that everybody of the role has. */
export const passiveSkillIds: Readonly<Record<EmployeeRole, string>> = {
  PILOT: 'P0P',
  DISPATCHER: 'D0P',
  MECHANIC: 'M0P',
  HR: 'H0P',
};

/** Only pilots are worth nothing without their table. */
export const readSkillTable = (db: Database, role: EmployeeRole): SkillTable => {
  const name = skillTableNames[role];
  if (role !== 'PILOT' && !db.prepare("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = ?").get(name))
    return new Map();
  return new Map(
    db
      .prepare<[], SkillRow>(`SELECT * FROM ${name}`)
      .all()
      .map((row) => [row.id, row]),
  );
};

export const skillEntry = (slot: number, skill: SkillRow): EmployeeSkill => ({
  slot,
  name: decodeSqlText(skill.name_kr),
  ...(skill.name_ingame && { name_ingame: decodeSqlText(skill.name_ingame) }),
  ...(skill.name_jp && { name_jp: decodeSqlText(skill.name_jp) }),
  description: '',
  value: 0,
  skill_id: skill.id,
  val_c: skill.val_c,
  val_r: skill.val_r,
  val_sr: skill.val_sr,
  val_ssr: skill.val_ssr,
  val_cap: skill.val_cap,
});
