/** Computes the levels of the player and the staff, 1 to 50. Experience counts from the start of the current level. */

export const MAX_LEVEL = 50;

interface LevelRow {
  readonly level: number;
  /** The experience that leads from this level to the next. */
  readonly xp_required: number;
  /** The sum of `xp_required` for this level and all below. */
  readonly xp_cumulative: number;
}
type LevelTable = readonly LevelRow[];

const levelTable = (required: readonly number[]): LevelTable => {
  let sum = 0;
  return required.map((xp_required, index) => {
    sum += xp_required;
    return { level: index + 1, xp_required, xp_cumulative: sum };
  });
};

/** The experience that the player needs to rise from each level to the next. */
export const USER_EXP = levelTable([
  650, 744, 851, 973, 1113, 1273, 1457, 1666, 1906, 2180, 2494, 2853, 3264, 3733, 4271, 4886, 5589, 6393, 7313, 8366, 9570, 10311,
  11082, 11880, 12705, 13560, 14442, 15351, 16290, 17253, 24328, 25684, 27076, 28504, 29968, 31468, 33000, 34568, 36168, 37804,
  49340, 51470, 53640, 55855, 58110, 60405, 62740, 65120, 67540, 70000,
]);

export const EMPLOYEE_EXP = levelTable(USER_EXP.map(({ xp_required }) => Math.round((xp_required * 3) / 10)));

/** Returns the experience that leads from this level to the next, or 0 at the highest level. */
export const getXpRequired = (table: LevelTable, level: number): number =>
  level >= MAX_LEVEL ? 0 : (table[level - 1]?.xp_required ?? 0);

/** Returns how far an experience bar is filled, in percent. */
export const getXpPercent = (currentXp: number, required: number): number =>
  required <= 0 ? 100 : Math.min(100, Math.round((currentXp / required) * 100));

interface Progress {
  readonly level: number;
  readonly xp: number;
}

/** Raises the level as far as the experience allows, but not above `cap`. Experience that isn't used is kept. */
export const raiseLevel = (table: LevelTable, { level, xp }: Progress, cap: number): Progress => {
  const required = getXpRequired(table, level);
  return level < cap && xp >= required ? raiseLevel(table, { level: level + 1, xp: xp - required }, cap) : { level, xp };
};

/** Returns the player's level and experience after a gain. At the highest level, the experience stays 0. */
export const addUserXp = ({ level, xp }: Progress, amount: number): Progress => {
  const risen = raiseLevel(USER_EXP, { level, xp: xp + amount }, MAX_LEVEL);
  return risen.level < MAX_LEVEL ? risen : { ...risen, xp: 0 };
};

const milestoneMiles: Readonly<Record<number, number>> = { 5: 3, 10: 5, 15: 5, 20: 10, 25: 5, 30: 5, 35: 5, 40: 5 };

/** Returns the miles that the player gets for all levels gained. */
export const levelUpSpecialReward = (previousLevel: number, nextLevel: number): number => {
  let miles = 0;
  for (let level = Math.max(2, Math.floor(previousLevel) + 1); level <= Math.min(MAX_LEVEL, nextLevel); level++) {
    miles += milestoneMiles[level] ?? 1;
  }
  return miles;
};
