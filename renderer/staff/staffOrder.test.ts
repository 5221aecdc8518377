import { expect, test, vi } from 'vitest';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { roleName } from '../looks/staffLook.ts';
import { defaultDirection, type SortKey, sortStaff } from './staffOrder.ts';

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
  // A jet is the third step of both ladders; who has no ladder comes last.
  ['rating', 'Bo jet Ann Dora Hal'],
  ['promotable', 'jet Dora Ann Bo Hal'],
  // A pilot with an airport alone has no work.
  ['assigned', 'Dora Ann Bo jet Hal'],
])('by %s they stand as %s', (sortBy, names) => {
  const sorted = sortStaff(staff, { sortBy, sortDir: defaultDirection(sortBy), manuals: 9 });
  expect(sorted.map(({ name }) => name).join(' ')).toBe(names);
});

test('somebody whose role only the server knows comes last', () => {
  const guard = person('Gil', { role: 'SECURITY' as never, current_rating: 'Jet' });
  const sorted = sortStaff([guard, ...staff], { sortBy: 'rating', sortDir: 'desc', manuals: 9 });
  expect(sorted.map(({ name }) => name).join(' ')).toBe('Bo jet Ann Gil Dora Hal');
  expect(roleName(guard.role)).toBe('SECURITY');
});

test('manuals make people promotable, and equals keep their places both ways', () => {
  const sorted = (manuals: number) => sortStaff(staff, { sortBy: 'promotable', sortDir: 'asc', manuals }).map(({ name }) => name);
  expect(sorted(9).join(' ')).toBe('Dora Ann Bo Hal jet');
  expect(sorted(10).join(' ')).toBe('Dora Ann Bo jet Hal');
});
