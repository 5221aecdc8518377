/** Everybody who can be hired, as rows of the table `employees`. */
import { type EmployeeRole, employeeRoles, type MasterEmployee } from '../../rules/records/staff.ts';
import { dispatchers } from './employees/dispatchers.ts';
import { hrStaff } from './employees/hrStaff.ts';
import { mechanics } from './employees/mechanics.ts';
import type { Person } from './employees/person.ts';
import { pilots } from './employees/pilots.ts';

/** A row of the table `employees`. */
export type EmployeeRow = Omit<MasterEmployee, 'skills'>;

const row = (role: EmployeeRole, person: Person): EmployeeRow => {
  const [skill_1 = null, skill_2 = null, skill_3 = null, skill_4 = null] = person.skills;
  const rating = person.rating ?? null;
  return {
    id: person.id,
    name: person.name[0],
    name_kr: person.name[1],
    name_jp: person.name[2],
    nationality: person.from,
    role,
    grade: person.grade,
    gender: person.gender,
    rating,
    init_rating: rating,
    intro: person.intro,
    image_file: person.picture ?? null,
    skill_1,
    skill_2,
    skill_3,
    skill_4,
  };
};

const people: Readonly<Record<EmployeeRole, readonly Person[]>> = {
  PILOT: pilots,
  DISPATCHER: dispatchers,
  MECHANIC: mechanics,
  HR: hrStaff,
};

export const employees: readonly EmployeeRow[] = employeeRoles.flatMap((role) => people[role].map((person) => row(role, person)));
