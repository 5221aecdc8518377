import { beforeEach, expect, test, vi } from 'vitest';
import type { EmployeeSkill } from '../../rules/records/staff.ts';
import { describeSkillValue, formatDispSkillVal, formatSkillPreviewValue } from './skillTexts.ts';

beforeEach(() => vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' }));

test.each<[Parameters<typeof formatSkillPreviewValue>, string]>([
  [['HR', 'H04', 0.07], '7%'],
  [['HR', 'H09', 3.4], '+3'],
  [['PILOT', 'P16', 0.05], '+0.05'],
  [['PILOT', 'P01', 0.12345], '12.3%'],
  [['DISPATCHER', 'D05', 0.125], '+12.5%'],
  [['DISPATCHER', 'D0P', 1234.4], '1,234 nm'],
  [['DISPATCHER', 'D03', 4.6], '+5 slots'],
])("an employee's skill with the role, id and value %j is shown as %s", (skill, text) => {
  expect(formatSkillPreviewValue(...skill)).toBe(text);
});

test("the profile shows the percentages of pilots' skills without a plus sign", () => {
  const employee = { grade: 'C', current_level: 1, enhancement_tier: 0 } as const;
  const skill = (skill_id: string | undefined) => ({ skill_id, value: 12 }) as EmployeeSkill;
  expect(describeSkillValue({ ...employee, role: 'PILOT' }, skill('P0P'))).toBe('1%');
  expect(describeSkillValue({ ...employee, role: 'MECHANIC' }, skill('M01'))).toBe('+3%');
  expect(describeSkillValue({ ...employee, role: 'MECHANIC' }, skill(undefined))).toBe('12%');
  expect(formatDispSkillVal('D10', 1.2)).toBe('1 x');
});
