import { expect, test } from 'vitest';
import type { EmployeeGrade } from '../records/staff.ts';
import { getAssignedHrSkillValue, type StaffMember } from './hrSkills.ts';

const hr = (grade: EmployeeGrade, skillIds: string[], member: Partial<StaffMember> = {}): StaffMember => ({
  role: 'HR',
  status: 'ASSIGNED',
  grade,
  current_level: 1,
  skills: skillIds.map((skill_id, slot) => ({ slot, skill_id, name: '', description: '', value: 0, val_cap: 1 })),
  ...member,
});

test('of the stacking rates the second best adds its share of the best', () => {
  const staff = [hr('C', ['H04']), hr('SSR', ['H04']), hr('SR', ['H04']), hr('SSR', ['H04'], { status: 'STRIKE' })];
  expect(getAssignedHrSkillValue(staff, 'H04')).toBeCloseTo(0.15 + 0.15 * 0.09, 12);
  expect(getAssignedHrSkillValue([], 'H04')).toBe(0);
});

test('places for aircraft are rounded for each employee, then added', () => {
  // 1.69 each.
  const half = { current_level: 25, enhancement_tier: 1 };
  expect(getAssignedHrSkillValue([hr('R', ['H09'], half), hr('R', ['H09'], half)], 'H09')).toBe(4);
});

test('any other skill counts of the first employee in post only', () => {
  const staff = [hr('SSR', ['H05'], { status: 'UNASSIGNED' }), hr('R', ['H05']), hr('SSR', ['H05'])];
  expect(getAssignedHrSkillValue(staff, 'H05')).toBe(0.05);
  expect(getAssignedHrSkillValue([hr('SSR', []), hr('SSR', ['H05'])], 'H05')).toBe(0);
});
