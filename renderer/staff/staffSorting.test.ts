import { expect, test, vi } from 'vitest';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { roleName } from '../looks/staffLook.ts';
import { defaultDirection, type SortKey, sortStaff } from './staffSorting.ts';

vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });

const person = (name: string, rest: Partial<HiredEmployee>) =>
  ({ name, grade: 'C', current_level: 1, enhancement_tier: 0, dup_cards: 0, current_rating: null, ...rest }) as HiredEmployee;

const staff = [
  person('Dora', { role: 'DISPATCHER', current_rating: '국내선', assigned_icao: 'RKSI', grade: 'SR' }),
  person('jet', { role: 'PILOT', current_rating: 'Jet', assigned_icao: 'RKSI', dup_cards: 1 }),
  person('Ann', { role: 'MECHANIC', current_rating: 'Jet', assigned_icao: 'RKSI', grade: 'SSR' }),
  person('Bo', { role: 'PILOT', current_rating: 'Heavy', assigned_aircraft_id: 3, enhancement_tier: 4, dup_cards: 99 }),
  person('Hal', { role: 'HR', current_level: 7 }),
];

test.each<[SortKey, string]>([
  ['name', 'Ann Bo Dora Hal jet'],
  ['grade', 'Ann Dora jet Bo Hal'],
  ['level', 'Hal Dora jet Ann Bo'],
  ['tier', 'Bo Dora jet Ann Hal'],
  // A pilot and a mechanic who both have the rating "Jet" count as equal. Employees whose role has no ratings come last.
  ['rating', 'Bo jet Ann Dora Hal'],
  ['promotable', 'jet Dora Ann Bo Hal'],
  // The pilot named "jet" has an airport but no aircraft, and so counts as having no work.
  ['assigned', 'Dora Ann Bo jet Hal'],
])('employees sorted by %s are in the order %s', (sortBy, names) => {
  const sorted = sortStaff(staff, { sortBy, sortDir: defaultDirection(sortBy), manuals: 9 });
  expect(sorted.map(({ name }) => name).join(' ')).toBe(names);
});

test('an employee with an unknown role is sorted like an employee without a rating', () => {
  const guard = person('Gil', { role: 'SECURITY' as never, current_rating: 'Jet' });
  const sorted = sortStaff([guard, ...staff], { sortBy: 'rating', sortDir: 'desc', manuals: 9 });
  expect(sorted.map(({ name }) => name).join(' ')).toBe('Bo jet Ann Gil Dora Hal');
  expect(roleName(guard.role)).toBe('SECURITY');
});

test('an employee counts as promotable as soon as the company has enough training manuals', () => {
  const sorted = (manuals: number) => sortStaff(staff, { sortBy: 'promotable', sortDir: 'asc', manuals }).map(({ name }) => name);
  expect(sorted(9).join(' ')).toBe('Dora Ann Bo Hal jet');
  expect(sorted(10).join(' ')).toBe('Dora Ann Bo jet Hal');
});
