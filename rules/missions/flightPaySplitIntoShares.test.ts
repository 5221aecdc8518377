import { expect, test } from 'vitest';
import { buildServerBreakdown, calcRealFlightSeconds, calcRewardAddedByCrew, distribute } from './flightPaySplitIntoShares.ts';

test.each([
  [100, [1, 1, 1], [34, 33, 33]],
  [10, [3, 1], [7, 3]],
  [10, [0, -5], [0, 0]],
  [-10, [1, 3, -2], [-2, -8, 0]],
  [-1, [9, 1], [-1, 0]],
])(
  'an amount is split into whole numbers in proportion to the weights (amount: %i, weights: %j, parts: %j)',
  (total, weights, parts) => {
    expect(distribute(total, weights)).toEqual(parts);
  },
);

const settlement = {
  base_reward: 1000,
  region_bonus: 100,
  continent_bonus: 50,
  weather_bonus: 200,
  airport_bonus: 500,
  is_critical: false,
  fuel_cost: 80,
  net_earned: 2070,
};
const nobody = {
  userLv5Amt: 0,
  lv15AiAmt: 0,
  captainP0PAmt: 0,
  captainOtherAmt: 0,
  copilotP0PAmt: 0,
  copilotOtherAmt: 0,
  dispatcherBonusAmt: 0,
};

test('the bonus that the server has paid is divided among the crew members who earned it', () => {
  const shared = buildServerBreakdown(settlement, { ...nobody, captainP0PAmt: 100, dispatcherBonusAmt: 50 }, false);
  expect(shared).toMatchObject({
    captainP0PAmt: 200,
    dispatcherBonusAmt: 100,
    otherBonus: 0,
    airportBonus: 500,
    netEarned: 2070,
  });
  expect(buildServerBreakdown(settlement, nobody, false)).toMatchObject({ captainP0PAmt: 0, otherBonus: 300 });
  expect(buildServerBreakdown({ ...settlement, net_earned: 4000 }, nobody, true)).toMatchObject({
    roundTripBonus: 1610,
    otherBonus: 4080 - 1150 - 1610 - 700,
  });
});

test.each([
  [{ net_earned: 4220, reward_after_premium: 2150 }, 300],
  [{ net_earned: 4140, reward_after_premium: 2150 }, 300],
  // Here `reward_after_premium` contradicts `net_earned` or is missing, so the bonus is computed from `net_earned` alone.
  [{ net_earned: 4221, reward_after_premium: 9999 }, 301],
  [{ net_earned: 4219 }, 300],
])(
  "if a pilot's skill has doubled the reward, the bonus is computed from the reward before the doubling (settlement: %o, bonus: %i)",
  (totals, otherBonus) => {
    expect(buildServerBreakdown({ ...settlement, ...totals, is_critical: true }, nobody, false).otherBonus).toBe(otherBonus);
  },
);

test('the bonuses earned by the player, the captain and the dispatcher are calculated separately', () => {
  const skill = (skill_id: string, slot: number) => ({ slot, skill_id, name: '', description: '', value: 0, val_cap: 1 });
  const captain = {
    role: 'PILOT',
    grade: 'SSR',
    current_level: 1,
    skills: ['P0P', 'P02', 'P20', 'P12', 'P11'].map(skill),
  } as const;
  const flight = { baseReward: 1015, missionType: 'VIP', rewardCategory: 'Turboprop', copilot: null } as const;
  expect(calcRewardAddedByCrew({ ...flight, captain, pilotPayMult: 1.7, dispatcherPayBonus: 0.1, levelBonus: 0.05 })).toEqual({
    ...nobody,
    userLv5Amt: 51,
    captainP0PAmt: 102,
    captainOtherAmt: 305,
    dispatcherBonusAmt: 173,
  });
});

const minute = 60_000;
test.each([
  [minute, 31 * minute, 40 * minute, 39 * 60],
  [minute, 31 * minute, 151 * minute, 60 * 60],
  [minute, null, 151 * minute, 150 * 60],
  [5 * minute, null, minute, 0],
  [null, 31 * minute, 40 * minute, 5400],
])(
  'after a landing, at most half an hour of waiting counts as flight time (start: %s ms, completion possible: %s ms, completed: %i ms, flight time: %i s)',
  (depGreenAt, completeBtnActivatedAt, nowMs, seconds) => {
    expect(calcRealFlightSeconds({ depGreenAt, completeBtnActivatedAt, nowMs, fallbackActualFlightHours: 1.5 })).toBe(seconds);
  },
);
