/** Adds the player's experience, and the miles for new levels and flown hours. */
import { calcEarnedMiles } from '../rules/flight/earnedMiles.ts';
import { addUserXp, levelUpSpecialReward } from '../rules/staff/experiencePerLevel.ts';
import type { PlayerGameState } from './playerGameState.ts';

/** Adds experience to the player, and miles for each new level. */
export const gainXp = ({ economy }: PlayerGameState, amount: number): void => {
  const { level, xp } = addUserXp(economy, amount);
  economy.special_currency += levelUpSpecialReward(economy.level, level);
  economy.level = level;
  economy.xp = xp;
};

/** Adds one mile for each full hour, and keeps the rest for the next flight. Returns the added miles. */
export const addMilesForFlightTime = ({ economy }: PlayerGameState, seconds: number): number => {
  const { miles, rest } = calcEarnedMiles(economy.flight_seconds_acc, seconds);
  economy.flight_seconds_acc = rest;
  economy.special_currency += miles;
  return miles;
};
