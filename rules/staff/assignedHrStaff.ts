/** Computes what the company gains from the skills of its assigned HR staff. */
import type { HiredEmployee } from '../records/staff.ts';
import { employeeSkillValue, type SkilledEmployee, scaledSkillValue } from './skillEffectByLevelAndTier.ts';

export type StaffMember = SkilledEmployee & Pick<HiredEmployee, 'status'>;

/**
 * Skills that are worth more when two HR employees have them. The values of H09 are added up. Of any other skill, only the first
 * HR employee's value counts.
 */
const STACKED_RATE_SKILLS: ReadonlySet<string> = new Set(['H0P', 'H03', 'H04', 'H07', 'H08', 'H10', 'H11']);

export const hrSlotCount = (officeLevel: number): 1 | 2 => (officeLevel === 3 ? 2 : 1);

type Post = Pick<HiredEmployee, 'role' | 'status'>;

const isHrInPost = ({ role, status }: Post): boolean => role === 'HR' && status === 'ASSIGNED';

/** Returns the first HR employee who is at work. This employee also signs the mails about new levels and ratings of the staff. */
export const findFirstHr = <Member extends Post>(employees: readonly Member[]): Member | undefined => employees.find(isHrInPost);

/** Returns the value of the first HR employee's skill. It is 0 for a skill without `val_cap`. */
export const skillValueOfFirstHrEmployee = (employees: readonly StaffMember[], skillId: string): number => {
  const hr = findFirstHr(employees);
  return hr ? scaledSkillValue(hr, skillId) : 0;
};

/** Returns what the skill is worth to the company: a fraction, or for H09 a number of aircraft. */
export const getAssignedHrSkillValue = (employees: readonly StaffMember[], skillId: string): number => {
  const values = employees.filter(isHrInPost).map((hr) => employeeSkillValue(hr, skillId));
  if (skillId === 'H09') return values.reduce((sum, value) => sum + Math.round(value), 0);
  // Only the first employee counts here, even if only the second one has the skill.
  if (!STACKED_RATE_SKILLS.has(skillId)) return values[0] ?? 0;
  const [best = 0, second = 0] = values.toSorted((a, b) => b - a);
  return best + best * second;
};
