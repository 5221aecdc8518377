import { expect, test } from 'vitest';
import type { EmployeeGrade, EmployeeSkill } from '../records/staff.ts';
import { calcEmployeeSkillValueTiered, employeeSkillValue, scaledSkillValue } from './skillEffectByLevelAndTier.ts';

test.each<[skillId: string, grade: EmployeeGrade, tier: number, level: number, value: number]>([
  ['P01', 'C', 0, 25, 0.0169],
  ['P01', 'C', 0, 50, 0.024],
  ['P01', 'C', 3, 50, 0.092],
  ['P01', 'C', 4, 50, 0.15],
  ['P01', 'SSR', 1, 1, 0.15],
  ['P17', 'SSR', 3, 10, 0.5357],
  ['D0P', 'C', 0, 25, 268.5714],
  ['M08', 'SR', 2, 30, 0.1849],
  ['H09', 'R', 1, 50, 2.4],
  ['H09', 'R', 2, 50, 2],
  ['D10', 'SSR', 3, 50, 5.4],
  ['P14', 'SR', 4, 50, 0],
  ['P01', 'C', 0, 0, 0.01],
  ['P01', 'C', 0, 60, 0.024],
])('the value of the skill %s at grade %s, promotion tier %i and level %i is %f', (skill_id, grade, tier, level, value) => {
  const role = { P: 'PILOT', D: 'DISPATCHER', M: 'MECHANIC', H: 'HR' }[skill_id.charAt(0)] ?? '';
  // The skill's own values are ignored if the skill tables contain the skill.
  expect(calcEmployeeSkillValueTiered(role, { skill_id, val_c: 9, val_sr: 9, val_cap: 9 }, grade, level, tier)).toBe(value);
});

test("a skill that has replaced another one keeps its own grade, whatever the employee's grade is", () => {
  expect(calcEmployeeSkillValueTiered('PILOT', { skill_id: 'P01', enhancement_grade: 'R' }, 'C', 1)).toBe(0.03);
  expect(calcEmployeeSkillValueTiered('PILOT', { skill_id: 'P14', enhancement_grade: 'R' }, 'SSR', 1)).toBe(0);
});

test("if the skill tables don't contain a skill, its value rises with the level, up to the stored `val_cap` at level 50", () => {
  const skill = { skill_id: 'P08', val_c: 0.05, val_r: null, val_cap: 0.2 };
  const values = [1, 25, 50].map((level) => calcEmployeeSkillValueTiered('PILOT', skill, 'C', level, 4));
  expect(values).toEqual([0.05, 0.12, 0.2]);
  expect(calcEmployeeSkillValueTiered('PILOT', { ...skill, val_cap: null }, 'C', 25)).toBe(0.03);
  expect(calcEmployeeSkillValueTiered('PILOT', skill, 'R', 25)).toBe(0);
  // M01 is a skill of mechanics, so the table of pilots doesn't have it.
  expect(calcEmployeeSkillValueTiered('PILOT', { skill_id: 'M01' }, 'C', 25)).toBe(0);
});

test("the value of a skill depends on the employee's grade, level and promotion tier", () => {
  const skill: EmployeeSkill = { slot: 1, name: '', description: '', value: 0, skill_id: 'M08', val_cap: null };
  const mechanic = { role: 'MECHANIC', grade: 'SR', current_level: 30, enhancement_tier: 2, skills: [skill] } as const;
  expect(employeeSkillValue(mechanic, 'M08')).toBe(0.1849);
  expect(employeeSkillValue(mechanic, 'M09')).toBe(0);
  expect(scaledSkillValue(mechanic, 'M08')).toBe(0);
  expect(scaledSkillValue({ ...mechanic, skills: [{ ...skill, val_cap: 0 }] }, 'M08')).toBe(0.1849);
});
