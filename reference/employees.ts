/** The people who can be hired, each with the skills that the role's table describes. */
import type { Database } from 'better-sqlite3';
import type { EmployeeRole, EmployeeSkill, MasterEmployee } from '../rules/records/staff.ts';
import { decodeSqlText } from './decodeSqlText.ts';
import { passiveSkillIds, readSkillTable, type SkillTable, skillEntry, skillTableNames } from './skills.ts';

export interface EmployeeQueries {
  /** Everybody, or those of one role. */
  getAll(role?: string): MasterEmployee[];
  getById(employeeId: string): MasterEmployee | null;
}

type EmployeeRow = Omit<MasterEmployee, 'skills'>;

export const createEmployeeQueries = (db: Database): EmployeeQueries => {
  const all = db.prepare<[], EmployeeRow>('SELECT * FROM employees');
  const byRole = db.prepare<[string], EmployeeRow>('SELECT * FROM employees WHERE role = ?');
  const byId = db.prepare<[string], EmployeeRow>('SELECT * FROM employees WHERE id = ?');

  const withSkills = (rows: readonly EmployeeRow[]): MasterEmployee[] => {
    const tables = new Map<string, SkillTable>();
    const tableOf = (role: EmployeeRole): SkillTable => {
      const table = tables.get(role) ?? readSkillTable(db, role);
      tables.set(role, table);
      return table;
    };
    return rows.map(({ name_jp, ...row }) => ({
      ...row,
      ...(name_jp && { name_jp: decodeSqlText(name_jp) }),
      name_kr: decodeSqlText(row.name_kr),
      nationality: decodeSqlText(row.nationality),
      intro: decodeSqlText(row.intro),
      skills: isRole(row.role) ? skillsOf(row, tableOf(row.role)) : readOwnSkills(db, row.id),
    }));
  };

  return {
    getAll: (role) => withSkills(role ? byRole.all(role) : all.all()),
    getById: (employeeId) => withSkills(byId.all(employeeId))[0] ?? null,
  };
};

const isRole = (role: string): role is EmployeeRole => Object.hasOwn(skillTableNames, role);

const skillsOf = (row: EmployeeRow, table: SkillTable): EmployeeSkill[] =>
  [passiveSkillIds[row.role], row.skill_1, row.skill_2, row.skill_3, row.skill_4].flatMap((id, slot) => {
    const skill = table.get(id ?? '');
    return skill ? [skillEntry(slot, skill)] : [];
  });

/** Other roles have no table: their skills stand with each of them. */
const readOwnSkills = (db: Database, employeeId: string): EmployeeSkill[] =>
  db
    .prepare<[string], Pick<EmployeeSkill, 'slot' | 'name' | 'description' | 'value'>>(
      'SELECT slot, name, description, value FROM employee_skills WHERE employee_id = ? ORDER BY slot',
    )
    .all(employeeId)
    .map((skill) => ({ ...skill, name: decodeSqlText(skill.name), description: decodeSqlText(skill.description) }));
