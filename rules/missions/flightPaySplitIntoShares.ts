/**
 * Breaks down the pay of a flight for the completion dialog. The server sends totals, and the crew's shares are computed here.
 */
import type { MissionType } from '../records/mission.ts';
import type { FlightTimesForReward, ServerSettlement } from '../records/missionProgress.ts';
import type { SkilledEmployee } from '../staff/skillEffectByLevelAndTier.ts';
import { sumCrewP0P, sumCrewPayBonus } from './combinedSkillsOfHiredPilots.ts';

/**
 * The amounts by which the player, the pilots and the dispatcher have raised the reward. `lv15AiAmt` is only used for missions
 * that hired crews fly alone.
 */
const CREW_KEYS = [
  'userLv5Amt',
  'lv15AiAmt',
  'captainP0PAmt',
  'captainOtherAmt',
  'copilotP0PAmt',
  'copilotOtherAmt',
  'dispatcherBonusAmt',
] as const;
type CrewAmounts = Readonly<Record<(typeof CREW_KEYS)[number], number>>;

interface CrewAmountsInput {
  readonly baseReward: number;
  readonly missionType: MissionType;
  readonly rewardCategory: string;
  readonly captain: SkilledEmployee | null | undefined;
  readonly copilot: SkilledEmployee | null | undefined;
  readonly pilotPayMult: number;
  readonly dispatcherPayBonus: number;
  /** What the player's level adds to the pay, as a fraction. */
  readonly levelBonus: number;
}

export const calcRewardAddedByCrew = (input: CrewAmountsInput): CrewAmounts => {
  const { baseReward, missionType, rewardCategory, captain, copilot } = input;
  const p0pAmount = (pilot: typeof captain) => Math.round(baseReward * sumCrewP0P([pilot]));
  const otherAmount = (pilot: typeof captain) => Math.round(baseReward * sumCrewPayBonus([pilot], rewardCategory, missionType));
  return {
    userLv5Amt: Math.round(baseReward * input.levelBonus),
    lv15AiAmt: 0,
    captainP0PAmt: p0pAmount(captain),
    captainOtherAmt: otherAmount(captain),
    copilotP0PAmt: p0pAmount(copilot),
    copilotOtherAmt: otherAmount(copilot),
    dispatcherBonusAmt: Math.round(baseReward * input.pilotPayMult * input.dispatcherPayBonus),
  };
};

/**
 * Splits a total into parts in proportion to `weights`. All parts are whole numbers, and add up to the total. Without a positive
 * weight, all parts are 0.
 */
export const distribute = (total: number, weights: readonly number[]): number[] => {
  const counted = weights.map((weight) => Math.max(0, weight));
  const sum = counted.reduce((left, right) => left + right, 0);
  if (sum <= 0) return weights.map(() => 0);
  // A small share of a negative total rounds to -0, which a screen would show with its sign.
  const parts = counted.map((weight) => Math.round((total * weight) / sum) + 0);
  const drift = total - parts.reduce((left, right) => left + right, 0);
  const largest = counted.indexOf(Math.max(...counted));
  return parts.map((part, index) => (index === largest ? part + drift : part));
};

type SettledReward = Pick<
  ServerSettlement,
  | 'base_reward'
  | 'region_bonus'
  | 'continent_bonus'
  | 'weather_bonus'
  | 'airport_bonus'
  | 'airport_bonus_after_premium'
  | 'reward_after_premium'
  | 'is_critical'
  | 'fuel_cost'
  | 'net_earned'
>;

/** Returns the whole reward as it was before a pilot's skill P07 doubled it by chance. */
const rewardBeforeCritical = ({ is_critical, net_earned, fuel_cost, reward_after_premium: stated }: SettledReward): number => {
  if (!is_critical) return net_earned + fuel_cost;
  // In some settlements the fuel cost is doubled, too.
  const isFuelDoubled = stated !== undefined && (stated - fuel_cost) * 2 === net_earned;
  return isFuelDoubled ? stated : Math.round((net_earned + fuel_cost) / 2);
};

export const buildServerBreakdown = (settlement: SettledReward, localAmounts: CrewAmounts, isRoundTripLeg2: boolean) => {
  const { base_reward, region_bonus, continent_bonus, weather_bonus } = settlement;
  const core = base_reward + region_bonus + continent_bonus;
  const roundTripBonus = isRoundTripLeg2 ? Math.round(core * 2 * 1.2) - core : 0;
  const airportBonus = settlement.airport_bonus_after_premium ?? settlement.airport_bonus ?? 0;
  const pot = rewardBeforeCritical(settlement) - core - roundTripBonus - weather_bonus - airportBonus;

  const weights = CREW_KEYS.map((key) => localAmounts[key]);
  const parts = distribute(pot, weights);
  const crew = Object.fromEntries(CREW_KEYS.map((key, index) => [key, parts[index] ?? 0])) as CrewAmounts;
  return {
    ...crew,
    baseReward: base_reward,
    airportBonus,
    regionBonus: region_bonus,
    continentBonus: continent_bonus,
    weatherBonus: weather_bonus,
    roundTripBonus,
    fuelCost: settlement.fuel_cost,
    isCritical: settlement.is_critical,
    netEarned: settlement.net_earned,
    /** The part of the bonus that nobody in the crew has earned. */
    otherBonus: pot - parts.reduce((left, right) => left + right, 0),
  };
};

/** After the completion button has become active, waiting counts as flight time for this long at most. */
const COUNTED_WAIT_MS = 30 * 60_000;

/** Returns the whole seconds from the first movement to the completion. */
export const calcRealFlightSeconds = ({
  depGreenAt,
  completeBtnActivatedAt,
  nowMs,
  fallbackActualFlightHours,
}: Pick<FlightTimesForReward, 'depGreenAt' | 'completeBtnActivatedAt'> & {
  readonly nowMs: number;
  readonly fallbackActualFlightHours: number;
}): number => {
  if (depGreenAt === null) return Math.round(fallbackActualFlightHours * 3600);
  const end = completeBtnActivatedAt === null ? nowMs : Math.min(nowMs, completeBtnActivatedAt + COUNTED_WAIT_MS);
  return Math.max(0, Math.round((end - depGreenAt) / 1000));
};
