/** Adds the player's experience, and the miles for new levels and flown hours. */
import { calcEarnedMiles } from '../rules/flight/earnedMiles.ts';
import { addUserXp, levelUpSpecialReward } from '../rules/staff/levels.ts';
import type { Game } from './game.ts';

/** Adds experience to the player, and miles for each new level. */
export const gainXp = ({ economy }: Game, amount: number): void => {
  const { level, xp } = addUserXp(economy, amount);
  economy.special_currency += levelUpSpecialReward(economy.level, level);
  economy.level = level;
  economy.xp = xp;
};

/** Adds one mile for each full hour, and keeps the rest for the next flight. Returns the added miles. */
export const addMilesForFlightTime = ({ economy }: Game, seconds: number): number => {
  const { miles, rest } = calcEarnedMiles(economy.flight_seconds_acc, seconds);
  economy.flight_seconds_acc = rest;
  economy.special_currency += miles;
  return miles;
};
