import { expect, test } from 'vitest';
import { getHubMechanicsNotOnStrike } from '../fleet/hubMechanicsAndSkillFactors.ts';
import { calcMechInspectionXp, getUsedAircraftDiscount } from './mechanicHelpWithAircraftPurchase.ts';

test('the best mechanic who works at the hub makes used aircraft cheaper', () => {
  const haggling = { slot: 1, name: '', description: '', value: 0, skill_id: 'M07', val_cap: 0.15 };
  const member = {
    name: 'R',
    role: 'MECHANIC',
    status: 'ASSIGNED',
    assigned_icao: 'RKSI',
    grade: 'R',
    current_level: 1,
    skills: [haggling],
  } as const;
  const staff = [
    { ...member, name: 'unskilled', grade: 'SSR', skills: [] } as const,
    member,
    // This mechanic's skill is worth as much as that of mechanic "R", so the higher grade decides which of them is chosen.
    { ...member, name: 'SR', grade: 'SR', skills: [{ ...haggling, enhancement_grade: 'R' }] } as const,
    { ...member, name: 'elsewhere', grade: 'SSR', assigned_icao: 'RJTT' } as const,
    { ...member, name: 'on strike', grade: 'SSR', status: 'STRIKE' } as const,
    { ...member, name: 'pilot', grade: 'SSR', role: 'PILOT' } as const,
    { ...member, name: 'homeless', grade: 'SSR', assigned_icao: null } as const,
  ];

  expect(getHubMechanicsNotOnStrike(staff, 'RKSI').map(({ name }) => name)).toEqual(['unskilled', 'R', 'SR']);
  expect(getUsedAircraftDiscount(staff, 'RKSI')).toMatchObject({ discount: 0.05, mechanic: { name: 'SR' } });
  expect(getUsedAircraftDiscount(staff, null)).toEqual({ discount: 0, mechanic: undefined });
});

test.each([
  [1_000, 10],
  [25_000, 10],
  [1_000_000, 86],
  [2_500_000, 105],
  [250_000_000, 200],
  [1_000_000_000, 200],
])('a mechanic who inspects an aircraft bought for %d dollars gains %d points of experience', (price, xp) => {
  expect(calcMechInspectionXp(price)).toBe(xp);
});
