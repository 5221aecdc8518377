/** How player and company get on: experience, miles, reputation. */
import { addUserXp, levelUpSpecialReward } from '../rules/staff/levels.ts';
import type { Game } from './game.ts';

/** New levels bring miles. */
export const gainXp = ({ economy }: Game, amount: number): void => {
  const { level, xp } = addUserXp(economy, amount);
  economy.special_currency += levelUpSpecialReward(economy.level, level);
  economy.level = level;
  economy.xp = xp;
};

const SECONDS_PER_MILE = 3600;

/** Gives the miles for full hours; the rest counts for the next flight. */
export const gainFlightSeconds = ({ economy }: Game, seconds: number): number => {
  const total = economy.flight_seconds_acc + seconds;
  const miles = Math.floor(total / SECONDS_PER_MILE);
  economy.flight_seconds_acc = total % SECONDS_PER_MILE;
  economy.special_currency += miles;
  return miles;
};

/** The better known a company is, the less each success adds. */
const gainFactors = [
  [30, 1],
  [40, 0.5],
  [50, 0.3],
  [60, 0.25],
] as const;

/** `flat`: a gain counts whole. */
export const reputationAfter = (reputation: number, change: number, { flat = false } = {}): number => {
  const factor = change > 0 && !flat ? (gainFactors.find(([limit]) => reputation <= limit)?.[1] ?? 0.2) : 1;
  return Math.min(100, Math.max(0, reputation + change * factor));
};
