/** How the player gets on: experience and miles. */
import { countFlightSeconds } from '../rules/flight/flightMiles.ts';
import { addUserXp, levelUpSpecialReward } from '../rules/staff/levels.ts';
import type { Game } from './game.ts';

/** New levels bring miles. */
export const gainXp = ({ economy }: Game, amount: number): void => {
  const { level, xp } = addUserXp(economy, amount);
  economy.special_currency += levelUpSpecialReward(economy.level, level);
  economy.level = level;
  economy.xp = xp;
};

/** Gives the miles for full hours; the rest counts for the next flight. */
export const gainFlightSeconds = ({ economy }: Game, seconds: number): number => {
  const { miles, rest } = countFlightSeconds(economy.flight_seconds_acc, seconds);
  economy.flight_seconds_acc = rest;
  economy.special_currency += miles;
  return miles;
};
