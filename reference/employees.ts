/** The people who can be hired, each with skills from the skill table of their role. */
import type { Database } from 'better-sqlite3';
import type { EmployeeRole, EmployeeSkill, MasterEmployee } from '../rules/records/staff.ts';
import { decodeSqlText } from './databaseTextDecoding.ts';
import { passiveSkillIds, readSkillTable, type SkillTable } from './skills.ts';

type EmployeeRow = Omit<MasterEmployee, 'skills'>;

export type EmployeeQueries = ReturnType<typeof createEmployeeQueries>;

export const createEmployeeQueries = (db: Database) => {
  const all = db.prepare<[], EmployeeRow>('SELECT * FROM employees');
  const byRole = db.prepare<[string], EmployeeRow>('SELECT * FROM employees WHERE role = ?');

  const tables = new Map<string, SkillTable | null>();
  /** Returns null for a role that exists only in older catalogues. */
  const getSkillTable = (role: EmployeeRole): SkillTable | null => {
    const table = tables.get(role) ?? readSkillTable(db, role);
    tables.set(role, table);
    return table;
  };

  const toEmployee = ({ name_jp, ...row }: EmployeeRow): MasterEmployee => {
    const table = getSkillTable(row.role);
    return {
      ...row,
      ...(name_jp && { name_jp: decodeSqlText(name_jp) }),
      name_kr: decodeSqlText(row.name_kr),
      nationality: decodeSqlText(row.nationality),
      intro: decodeSqlText(row.intro),
      skills: table ? skillsOf(row, table) : readOwnSkills(db, row.id),
    };
  };

  const getAll = (role?: string): MasterEmployee[] => (role ? byRole.all(role) : all.all()).map(toEmployee);

  let byId: ReadonlyMap<string, MasterEmployee> | undefined;
  return {
    getSkillTable,
    /** Returns all employees, or those of one role. */
    getAll,
    /** All employees are kept in memory, because this is called for each hired employee whenever the save is read. */
    getById: (employeeId: string): MasterEmployee | null => {
      byId ??= new Map(getAll().map((employee) => [employee.id, employee]));
      return byId.get(employeeId) ?? null;
    },
  };
};

const skillsOf = (row: EmployeeRow, table: SkillTable): EmployeeSkill[] =>
  [passiveSkillIds[row.role], row.skill_1, row.skill_2, row.skill_3, row.skill_4].flatMap((id, slot) => {
    const skill = table.get(id ?? '');
    return skill ? [{ slot, ...skill }] : [];
  });

/** Reads an employee's own list of skills. Only employees whose role has no skill table have such a list. */
const readOwnSkills = (db: Database, employeeId: string): EmployeeSkill[] =>
  db
    .prepare<[string], Pick<EmployeeSkill, 'slot' | 'name' | 'description' | 'value'>>(
      'SELECT slot, name, description, value FROM employee_skills WHERE employee_id = ? ORDER BY slot',
    )
    .all(employeeId)
    .map((skill) => ({ ...skill, name: decodeSqlText(skill.name), description: decodeSqlText(skill.description) }));
