/** What the company gains from the skills of its HR staff in post. */
import type { HiredEmployee } from '../records/staff.ts';
import { employeeSkillValue, type SkilledEmployee, scaledSkillValue } from './skillValue.ts';

export type StaffMember = SkilledEmployee & Pick<HiredEmployee, 'status'>;

/** Rates to which a second HR employee adds. Any other skill counts of the first one only. */
const STACKED_RATE_SKILLS: ReadonlySet<string> = new Set(['H0P', 'H03', 'H04', 'H07', 'H08', 'H10', 'H11']);

export const hrSlotCount = (officeLevel: number): 1 | 2 => (officeLevel === 3 ? 2 : 1);

type Post = Pick<HiredEmployee, 'role' | 'status'>;

const isHrInPost = ({ role, status }: Post): boolean => role === 'HR' && status === 'ASSIGNED';

/** He also signs the mails about staff. */
export const findFirstHr = <Member extends Post>(employees: readonly Member[]): Member | undefined => employees.find(isHrInPost);

/** The first HR employee's skill, if it has a value for level 50. */
export const firstHrSkillValue = (employees: readonly StaffMember[], skillId: string): number => {
  const hr = findFirstHr(employees);
  return hr ? scaledSkillValue(hr, skillId) : 0;
};

/** A fraction; for H09 a number of aircraft. */
export const getAssignedHrSkillValue = (employees: readonly StaffMember[], skillId: string): number => {
  const values = employees.filter(isHrInPost).map((hr) => employeeSkillValue(hr, skillId));
  if (skillId === 'H09') return values.reduce((sum, value) => sum + Math.round(value), 0);
  // Also when only the second one has the skill.
  if (!STACKED_RATE_SKILLS.has(skillId)) return values[0] ?? 0;
  const [best = 0, second = 0] = values.toSorted((a, b) => b - a);
  return best + best * second;
};
