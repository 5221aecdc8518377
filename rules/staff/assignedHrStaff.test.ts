import { expect, test } from 'vitest';
import type { EmployeeGrade } from '../records/staff.ts';
import { getAssignedHrSkillValue, type StaffMember } from './assignedHrStaff.ts';

const hr = (grade: EmployeeGrade, skillIds: string[], member: Partial<StaffMember> = {}): StaffMember => ({
  role: 'HR',
  status: 'ASSIGNED',
  grade,
  current_level: 1,
  skills: skillIds.map((skill_id, slot) => ({ slot, skill_id, name: '', description: '', value: 0, val_cap: 1 })),
  ...member,
});

test('some HR skills are worth more when a second HR employee has them, too', () => {
  const staff = [hr('C', ['H04']), hr('SSR', ['H04']), hr('SR', ['H04']), hr('SSR', ['H04'], { status: 'STRIKE' })];
  expect(getAssignedHrSkillValue(staff, 'H04')).toBeCloseTo(0.15 + 0.15 * 0.09, 12);
  expect(getAssignedHrSkillValue([], 'H04')).toBe(0);
});

test('the number of extra aircraft that an HR skill allows is rounded for each employee separately', () => {
  // Each of the two employees allows 1.69 additional aircraft.
  const half = { current_level: 25, enhancement_tier: 1 };
  expect(getAssignedHrSkillValue([hr('R', ['H09'], half), hr('R', ['H09'], half)], 'H09')).toBe(4);
});

test('if two HR employees work, most skills of the second one have no effect', () => {
  const staff = [hr('SSR', ['H05'], { status: 'UNASSIGNED' }), hr('R', ['H05']), hr('SSR', ['H05'])];
  expect(getAssignedHrSkillValue(staff, 'H05')).toBe(0.05);
  expect(getAssignedHrSkillValue([hr('SSR', []), hr('SSR', ['H05'])], 'H05')).toBe(0);
});
