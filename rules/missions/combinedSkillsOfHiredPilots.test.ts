import { expect, test } from 'vitest';
import {
  crewSkillDiscountFactor,
  maxCrewSkill,
  sumCrewP0P,
  sumCrewSkill,
  userCopilotReputationBonus,
} from './combinedSkillsOfHiredPilots.ts';

const pilot = (skill_id: string, val_cap: number | null = 1) =>
  ({
    role: 'PILOT',
    status: 'ASSIGNED',
    pilot_slot: 'COPILOT',
    grade: 'SSR',
    current_level: 1,
    skills: [{ slot: 0, skill_id, name: '', description: '', value: 0, val_cap }],
  }) as const;

test('the bonuses of several pilots are added, but each further discount applies to the price that is already reduced', () => {
  const crew = [pilot('P01'), null, { ...pilot('P01'), current_level: 50 }];
  expect(sumCrewSkill(crew, 'P01')).toBeCloseTo(0.27, 10);
  expect(crewSkillDiscountFactor(crew, 'P01')).toBeCloseTo(0.9 * 0.83, 10);
  expect(maxCrewSkill(crew, 'P01')).toBe(0.17);
  expect(maxCrewSkill(crew, 'P09')).toBe(0);
});

test("except for the skill P0P, a pilot's skill has no effect if its value for level 50 is unknown", () => {
  expect(sumCrewSkill([pilot('P02', null)], 'P02')).toBe(0);
  expect(sumCrewP0P([pilot('P0P', null)])).toBe(0.1);
});

test("the player's copilot adds to the company's reputation only while working in the copilot's seat", () => {
  const copilot = pilot('P16');
  expect(userCopilotReputationBonus(copilot)).toBe(0.05);
  expect(userCopilotReputationBonus({ ...copilot, status: 'STRIKE' })).toBe(0);
  expect(userCopilotReputationBonus({ ...copilot, pilot_slot: 'CAPTAIN' })).toBe(0);
  expect(userCopilotReputationBonus(null)).toBe(0);
});
