/*
 * Checks how dispatchers are ranked, and where a mission's dispatcher comes from. A signed
 * snapshot is converted into a dispatcher whose skills feed the pay bonus, while an offer without
 * a snapshot falls back to the ranking of hired staff.
 */
import { expect, test } from 'vitest';
import type { EmployeeGrade, HiredEmployee } from '../records/staff.ts';
import { calcDispatcherPayBonus, compareDispatcherPriority, resolveMissionDispatcher } from './bestDispatcherForMission.ts';

const ranked = (grade: EmployeeGrade, current_level: number, hired_id: number, server_instance_id: string | null = null) => ({
  grade,
  current_level,
  hired_id,
  server_instance_id,
});

test('the best dispatcher has the highest grade, then the highest level, then the lowest id', () => {
  // Server ids are compared as text with "local:" ids, so "b" sorts first. Zero padding puts local
  // id 7 before 12, which plain text order would reverse.
  const sorted = [ranked('SR', 50, 1), ranked('SSR', 3, 7), ranked('SSR', 3, 12), ranked('SSR', 4, 2), ranked('SSR', 3, 9, 'b')];
  expect(sorted.sort(compareDispatcherPriority).map(({ hired_id }) => hired_id)).toEqual([2, 9, 7, 12, 1]);
});

test("once the server has signed an offer, the offer keeps its dispatcher and the dispatcher's skill values", () => {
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

  // D07 isn't in the skill tables, so it is left out. D14 keeps the grade from `skill_grades`.
  expect(dispatcher?.skills.map(({ slot, skill_id, val_cap }) => [slot, skill_id, val_cap])).toEqual([
    [0, 'D0P', 880],
    [2, 'D02', 0.074],
    [3, 'D14', 0.206],
  ]);
  // D02 uses its signed value of 0.5 instead of the table's. D14 has no signed value, so its table
  // value scaled to level 10 is added.
  expect(calcDispatcherPayBonus(dispatcher, true, 'AS').payBonus).toBeCloseTo(0.5 + 0.1603, 10);
  expect(calcDispatcherPayBonus(dispatcher, true, 'EU').payBonus).toBe(0.5);
});

test("an offer that the server hasn't signed gets the company's best dispatcher", () => {
  const employee = { ...ranked('C', 1, 1), role: 'DISPATCHER', status: 'ASSIGNED' } as HiredEmployee;
  const better = { ...employee, grade: 'R', hired_id: 2 } as HiredEmployee;
  const onStrike = { ...better, grade: 'SSR', status: 'STRIKE' } as HiredEmployee;
  // Null differs from a missing snapshot: it means no dispatcher, even though an assigned one is
  // available.
  expect(resolveMissionDispatcher({ dispatcherSnapshot: null }, [employee])).toBeNull();
  // The striking dispatcher has the highest grade, but is filtered out before the ranking.
  expect(resolveMissionDispatcher({}, [employee, better, onStrike])).toBe(better);
  expect(resolveMissionDispatcher({}, [onStrike])).toBeNull();
});
