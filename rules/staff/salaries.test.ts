import { expect, test } from 'vitest';
import type { EmployeeGrade } from '../records/staff.ts';
import { parseServerTimeMs } from '../times.ts';
import { calcSalary, getOverdueLoyaltyPenalty, getOverdueMonths, getPayMultiplier } from './salaries.ts';

test.each<[rating: string | null, grade: EmployeeGrade, salary: number]>([
  ['Heavy', 'SSR', 12_800],
  ['국내선', 'C', 2150],
  [null, 'SSR', 4600],
  ['', 'C', 1800],
  ['Single Piston', 'R', 1600],
])('an employee rated %s at grade %s earns %i dollars a week', (rating, grade, salary) => {
  expect(calcSalary(rating, grade)).toBe(salary);
});

test.each([
  ['a pilot in an aircraft', { role: 'PILOT', status: 'ASSIGNED', assigned_aircraft_id: 7, assigned_icao: null }, 1],
  [
    'a pilot who only has an airport',
    { role: 'PILOT', status: 'ASSIGNED', assigned_aircraft_id: null, assigned_icao: 'EDDF' },
    0,
  ],
  ['a pilot on strike', { role: 'PILOT', status: 'STRIKE', assigned_aircraft_id: 7, assigned_icao: 'EDDF' }, 0],
  ['a mechanic at an airport', { role: 'MECHANIC', status: 'ASSIGNED', assigned_aircraft_id: null, assigned_icao: 'EDDF' }, 1],
  ['a mechanic without an airport', { role: 'MECHANIC', status: 'ASSIGNED', assigned_aircraft_id: 7, assigned_icao: null }, 0],
] as const)('only employees who work are paid: %s', (_who, employee, multiplier) => {
  expect(getPayMultiplier(employee)).toBe(multiplier);
});

test.each([
  ['2026-10-20', 0],
  ['2026-08-22', 0],
  ['2026-08-21', 1],
  ['2026-08-21T18:00:00Z', 0],
  ['2026-07-22', 2],
  ['2027-01-01', 0],
  [null, 0],
  ['unreadable', 0],
])('on 2026-10-20, an employee who was last paid on %s has %i months of overdue pay', (lastPaid, months) => {
  expect(getOverdueMonths(lastPaid, { now: parseServerTimeMs('2026-10-20T23:59:00Z') })).toBe(months);
});

test('from the second month of overdue pay on, employees lose twice as much loyalty', () => {
  expect([0, 1, 2, 7].map(getOverdueLoyaltyPenalty)).toEqual([0, 5, 10, 10]);
});
