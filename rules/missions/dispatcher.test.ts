import { expect, test } from 'vitest';
import type { EmployeeGrade, HiredEmployee } from '../records/staff.ts';
import { calcDispatcherPayBonus, compareDispatcherPriority, resolveMissionDispatcher } from './dispatcher.ts';

const ranked = (grade: EmployeeGrade, current_level: number, hired_id: number, server_instance_id: string | null = null) => ({
  grade,
  current_level,
  hired_id,
  server_instance_id,
});

test('the best dispatcher has the highest grade, then level; identities break the tie', () => {
  const sorted = [ranked('SR', 50, 1), ranked('SSR', 3, 7), ranked('SSR', 3, 12), ranked('SSR', 4, 2), ranked('SSR', 3, 9, 'b')];
  expect(sorted.sort(compareDispatcherPriority).map(({ hired_id }) => hired_id)).toEqual([2, 9, 7, 12, 1]);
});

test('a signed offer keeps its dispatcher with the values that the server signed', () => {
  const member = {
    grade: 'R',
    level: 10,
    tier: 1,
    skills: ['D0P', 'D07', 'D02', 'D14'],
    skill_values: { D02: 0.5, D07: 0.9 },
    skill_grades: { D14: 'SSR' },
  } as const;
  const dispatcherSnapshot = { instance_id: 'd1', name: 'Mina Park', name_kr: '박미나', member };
  const dispatcher = resolveMissionDispatcher({ dispatcherSnapshot }, []);

  // D07 has no place in the tables; D14 keeps a grade of its own.
  expect(dispatcher?.skills.map(({ slot, skill_id, val_cap }) => [slot, skill_id, val_cap])).toEqual([
    [0, 'D0P', 880],
    [2, 'D02', 0.074],
    [3, 'D14', 0.206],
  ]);
  expect(calcDispatcherPayBonus(dispatcher, true, 'AS').payBonus).toBeCloseTo(0.5 + 0.1603, 10);
  expect(calcDispatcherPayBonus(dispatcher, true, 'EU').payBonus).toBe(0.5);
});

test('signed without a dispatcher means none; an unsigned offer has the best of today', () => {
  const employee = { ...ranked('C', 1, 1), role: 'DISPATCHER', status: 'ASSIGNED' } as HiredEmployee;
  const better = { ...employee, grade: 'R', hired_id: 2 } as HiredEmployee;
  const onStrike = { ...better, grade: 'SSR', status: 'STRIKE' } as HiredEmployee;
  expect(resolveMissionDispatcher({ dispatcherSnapshot: null }, [employee])).toBeNull();
  expect(resolveMissionDispatcher({}, [employee, better, onStrike])).toBe(better);
  expect(resolveMissionDispatcher({}, [onStrike])).toBeNull();
});
