/** Computes the bonuses that the player has at each level. Rates are fractions. */

export const missionRewardBonus = (level: number): number => {
  if (level >= 45) return 0.15;
  return level >= 5 ? 0.05 : 0;
};
export const fuelDiscount = (level: number): number => (level >= 10 ? 0.05 : 0);
export const staffIncomeBonus = (level: number): number => (level >= 15 ? 0.05 : 0);
export const landingRelaxation = (level: number): number => (level >= 23 ? 0.1 : 0);
/** Only shown to the player. The real bonus comes from `itemChanceBonus`, and begins at level 25. */
const itemDropBonus = (level: number): number => (level >= 30 ? 0.1 : 0);
export const officeFeeMultiplier = (level: number): number => (level >= 43 ? 0.85 : 1);

const plus = (rate: number): string => `+${Math.round(rate * 100)}%`;
const minus = (rate: number): string => `-${Math.round(rate * 100)}%`;

/** All bonuses, as screens list them. `nameKey` is the key of a text. */
export const USER_LEVEL_SKILLS = [
  { level: 5, nameKey: 'skill_mission_reward', value: plus(missionRewardBonus(5)), icon: '💰' },
  { level: 10, nameKey: 'skill_fuel_discount', value: minus(fuelDiscount(10)), icon: '⛽' },
  { level: 15, nameKey: 'skill_ai_bonus', value: plus(staffIncomeBonus(15)), icon: '🤖' },
  { level: 23, nameKey: 'skill_landing_ease', value: plus(landingRelaxation(23)), icon: '🛬' },
  { level: 30, nameKey: 'skill_item_drop', value: plus(itemDropBonus(30)), icon: '🎁' },
  { level: 37, nameKey: 'skill_gacha_rate', value: '+5%', icon: '🎲' },
  { level: 43, nameKey: 'skill_office_discount', value: minus(1 - officeFeeMultiplier(43)), icon: '🏢' },
  { level: 45, nameKey: 'skill_mission_reward', value: plus(missionRewardBonus(45)), icon: '💰' },
] as const;

/** Returns the bonuses for flights that the player has at this level. */
export const userAircraftSkillBonuses = (level: number) =>
  (
    [
      { nameKey: 'skill_mission_reward', pct: missionRewardBonus(level) * 100 },
      { nameKey: 'skill_fuel_discount', pct: fuelDiscount(level) * 100 },
      { nameKey: 'skill_ai_bonus', pct: staffIncomeBonus(level) * 100 },
      { nameKey: 'skill_landing_ease', pct: landingRelaxation(level) * 100 },
      { nameKey: 'skill_item_drop', pct: itemDropBonus(level) * 100 },
    ] as const
  ).filter(({ pct }) => pct > 0);
