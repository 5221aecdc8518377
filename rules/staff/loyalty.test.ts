import { expect, test } from 'vitest';
import type { EmployeeRole, EmployeeStatus } from '../records/staff.ts';
import { applyLoyaltyPenalty, applyWeeklyLoyalty, checkAndApplyStrikes } from './loyalty.ts';

const member = (status: EmployeeStatus, loyalty: number, role: EmployeeRole = 'PILOT', skillIds: string[] = []) => ({
  role,
  status,
  loyalty,
  grade: 'SSR' as const,
  current_level: 10,
  enhancement_tier: 4,
  skills: skillIds.map((skill_id, slot) => ({ slot, skill_id, name: '', description: '', value: 0, val_cap: 1 })),
  assigned_icao: 'EDDF',
  assigned_aircraft_id: 7,
  pilot_slot: 'CAPTAIN' as const,
});
/** This employee's skills H01 and H02 are each worth 0.297, H05 is worth 0.251, and H06 is worth 0.159. */
const hr = member('ASSIGNED', 50, 'HR', ['H01', 'H02', 'H05', 'H06']);
const staff = [member('ASSIGNED', 99), member('STRIKE', 50), member('UNASSIGNED', 50), member('UNASSIGNED', 2)];
const loyalties = (employees: readonly { readonly loyalty: number }[]) => employees.map(({ loyalty }) => loyalty);

test('after a paid week, employees without a task lose loyalty, and all others gain some', () => {
  expect(loyalties(applyWeeklyLoyalty(staff, true))).toEqual([100, 52, 47, 0]);
  expect(loyalties(applyWeeklyLoyalty([...staff, hr], true))).toEqual([100, 53, 48, 0, 53]);
  expect(loyalties(applyWeeklyLoyalty(staff, false))).toEqual([99, 50, 50, 2]);
});

test('HR staff reduce the loss of loyalty for employees who are at work', () => {
  expect(loyalties(applyLoyaltyPenalty(staff, -10))).toEqual([89, 40, 40, 0]);
  // The loss of 7.03 points is rounded to 7.
  expect(loyalties(applyLoyaltyPenalty([...staff, hr], -10))).toEqual([92, 40, 40, 0, 43]);
});

test("an HR skill doesn't protect the staff's loyalty if the skill's value for level 50 is unknown", () => {
  const novice = { ...hr, skills: hr.skills.map((skill) => ({ ...skill, val_cap: null })) };
  expect(loyalties(applyLoyaltyPenalty([novice], -10))).toEqual([40]);
});

test('an employee who goes on strike loses their seat or desk', () => {
  const draws = [0.349, 0.35, 0];
  const rng = () => draws.shift() ?? 0;
  const employees = [member('UNASSIGNED', 0), member('ASSIGNED', 50), member('ASSIGNED', 50), member('ASSIGNED', 85)];
  const { employees: after, struck } = checkAndApplyStrikes(employees, { rng });

  expect(after.map(({ status }) => status)).toEqual(['UNASSIGNED', 'STRIKE', 'ASSIGNED', 'ASSIGNED']);
  expect(struck).toEqual([after[1]]);
  expect(after[1]).toMatchObject({ assigned_icao: null, assigned_aircraft_id: null, pilot_slot: null });
  expect(draws).toEqual([]);
});

test('HR staff lower the chance of a strike', () => {
  // The chance of 0.35 falls by 29.7 %, to 0.24605.
  expect(checkAndApplyStrikes([hr], { rng: () => 0.246 }).struck).toHaveLength(1);
  expect(checkAndApplyStrikes([hr], { rng: () => 0.247 }).struck).toHaveLength(0);
});
