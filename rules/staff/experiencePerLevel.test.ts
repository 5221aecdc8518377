import { expect, test } from 'vitest';
import {
  addUserXp,
  EMPLOYEE_EXP,
  getXpPercent,
  getXpRequired,
  levelUpSpecialReward,
  raiseLevel,
  USER_EXP,
} from './experiencePerLevel.ts';

test('the experience required for the first 10, 30 and 49 levels adds up to the intended totals', () => {
  expect([USER_EXP[9], USER_EXP[29], USER_EXP[48]].map((row) => row?.xp_cumulative)).toEqual([12_813, 194_419, 1_027_207]);
  expect([EMPLOYEE_EXP[9], EMPLOYEE_EXP[29], EMPLOYEE_EXP[48]].map((row) => row?.xp_cumulative)).toEqual([3844, 58_327, 308_162]);
});

test("no experience is required at the highest level, or at a level that doesn't exist", () => {
  expect([0, 1, 49, 50, 60].map((level) => getXpRequired(EMPLOYEE_EXP, level))).toEqual([0, 195, 20_262, 0, 0]);
});

test.each([
  [97, 195, 50],
  [300, 195, 100],
  [5, 0, 100],
])('%i of %i experience points fill the bar to %i %%', (xp, required, percent) => {
  expect(getXpPercent(xp, required)).toBe(percent);
});

test('a single gain of experience can raise the level several times, but never above the allowed level', () => {
  expect(raiseLevel(EMPLOYEE_EXP, { level: 1, xp: 195 + 223 }, 50)).toEqual({ level: 3, xp: 0 });
  expect(raiseLevel(EMPLOYEE_EXP, { level: 1, xp: 195 + 223 }, 2)).toEqual({ level: 2, xp: 223 });
});

test('a player at the highest level gathers no more experience', () => {
  expect(addUserXp({ level: 1, xp: 600 }, 50 + 744)).toEqual({ level: 3, xp: 0 });
  expect(addUserXp({ level: 49, xp: 67_000 }, 1000)).toEqual({ level: 50, xp: 0 });
});

test.each([
  [4, 5, 3],
  [9, 11, 6],
  [49, 52, 1],
  [7, 7, 0],
  [0, 50, 84],
])('a player who rises from level %i to %i gets %i miles', (from, to, miles) => {
  expect(levelUpSpecialReward(from, to)).toBe(miles);
});
