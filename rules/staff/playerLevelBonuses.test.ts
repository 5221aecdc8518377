import { expect, test } from 'vitest';
import { officeFeeMultiplier, USER_LEVEL_SKILLS, userAircraftSkillBonuses } from './playerLevelBonuses.ts';

test.each([
  [4, []],
  [5, [5]],
  [22, [5, 5, 5]],
  [23, [5, 5, 5, 10]],
  [44, [5, 5, 5, 10, 10]],
  [45, [15, 5, 5, 10, 10]],
])("at level %i the player's bonuses for flights are %j %%", (level, percents) => {
  expect(userAircraftSkillBonuses(level).map(({ pct }) => pct)).toEqual(percents);
});

test('the player pays less rent for offices from level 43 on', () => {
  expect([42, 43].map(officeFeeMultiplier)).toEqual([1, 0.85]);
});

test('the list of level bonuses shows the values that the rules use', () => {
  const shown = USER_LEVEL_SKILLS.map(({ level, value }) => `${level}: ${value}`);
  expect(shown).toEqual(['5: +5%', '10: -5%', '15: +5%', '23: +10%', '30: +10%', '37: +5%', '43: -15%', '45: +15%']);
});
