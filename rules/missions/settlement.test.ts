/*
 * Pins the amounts of a mission's settlement to figures that can be worked out by hand. The tests
 * spread small changes over one shared flight with a base reward of 10,000, so that a share of 0.1
 * shows up as 1000. Chance comes in through `rng`, which each test supplies, so no result varies
 * between runs. The later tests compare the multiplying mode with the additive one, using the same
 * crew for both.
 */
import { expect, test } from 'vitest';
import type { SkilledEmployee } from '../staff/skillEffectByLevelAndTier.ts';
import { calcMissionSettlement, calcWeatherMult, type MissionSettlementInput } from './settlement.ts';

/**
 * `value` is 0 in each skill, yet the tests expect bonuses, so these amounts can't come from
 * `value`. The order of the ids sets the slots.
 */
const employee = (role: 'PILOT' | 'DISPATCHER', ...skillIds: string[]): SkilledEmployee => ({
  role,
  grade: 'SSR',
  current_level: 1,
  skills: skillIds.map((skill_id, slot) => ({ slot, skill_id, name: '', description: '', value: 0, val_cap: 1 })),
});

/**
 * `baseRewardOverride` keeps the fare computation out of these tests. With `variation`,
 * `loadFactor` and the premium at 1, the expected amounts are plain shares of 10,000.
 */
const flight: MissionSettlementInput = {
  distNm: 0,
  missionType: 'PAX',
  variation: 1,
  loadFactor: 1,
  category: 'Jet',
  baseRewardOverride: 10_000,
  crew: { pilots: [] },
  env: { arrIsoCountry: 'PL', depIsoCountry: 'GB', depContinent: 'EU', depWeatherCat: 'IFR', arrWeatherCat: 'IFR' },
  premiumRewardMultiplier: 1,
  actualFlightHours: 2,
  fuelBurnLph: 100,
  playerArrivalAirportType: 'small_airport',
};
/**
 * A critical reward needs a draw below the crew's chance, so 0.999 rules it out for the small
 * chances used here.
 */
const noLuck = { rng: () => 0.999 };

test('a round trip pays the bonuses for weather and airport only once', () => {
  expect(calcMissionSettlement(flight, noLuck)).toMatchObject({
    regionBonus: 1000,
    weatherMult: 1.5,
    weatherBonus: 5000,
    baseCore: 11_000,
    earnedCore: 11_000,
    airportBonus: 5000,
    rewardBeforePremium: 21_000,
    rewardAfterPremium: 21_000,
    fuelCost: 254,
    netEarned: 20_746,
  });
  // Only the core of 11,000 is multiplied, by 2 × 1.2, which gives 26,400. Weather and airport
  // then add 5000 each, once, for 36,400.
  expect(calcMissionSettlement({ ...flight, isRoundTrip: true }, noLuck)).toMatchObject({
    earnedCore: 26_400,
    rewardAfterPremium: 36_400,
  });
});

test('each amount in the settlement of a flight is rounded separately', () => {
  // 1035 is chosen because its shares end in halves: 10 % is 103.5 and 50 % is 517.5. Rounding
  // only the total would give other line amounts.
  const uneven = { ...flight, baseRewardOverride: 1035, premiumRewardMultiplier: 1.15, isRoundTrip: true };
  // The core is 1035 + 104 = 1139, and 1139 × 2.4 = 2733.6 becomes 2734. With 518 each for weather
  // and airport that makes 3770, and × 1.15 gives 4336. The airport's part is the difference from
  // the same sum without it: 3252 × 1.15 rounds to 3740, which leaves 596.
  expect(calcMissionSettlement(uneven, noLuck)).toMatchObject({
    regionBonus: 104,
    weatherBonus: 518,
    airportBonus: 518,
    earnedCore: 2734,
    rewardAfterPremium: 4336,
    airportBonusAfterPremium: 596,
  });
  const crew = { pilots: [employee('PILOT', 'P0P')], dispatcher: employee('DISPATCHER', 'D02') };
  // 1035 × 1.1 × 0.12 = 136.62. Without the pilot's 10 % it would be 124.
  expect(calcMissionSettlement({ ...uneven, crew }, noLuck).dispatcherSkillBonus).toBe(137);
});

test("a pilot's skill for bad weather adds no bonus in good weather", () => {
  // `calcWeatherMult` returns 1 here, and P13 is added only to a factor above 1. An arrival
  // without a report counts as good weather.
  const fair = {
    ...flight,
    crew: { pilots: [employee('PILOT', 'P13')] },
    env: { ...flight.env, depWeatherCat: 'VFR', arrWeatherCat: null },
  } as const;
  expect(calcMissionSettlement(fair, noLuck).weatherBonus).toBe(0);
});

// P0P, P02, P19 and P21 each add 10 % of the base reward. P11, P13 and P24 each add 15 %, and D02 and D15 each add 12 %.
const crew = {
  pilots: [employee('PILOT', 'P0P', 'P02', 'P19', 'P21'), null, employee('PILOT', 'P11', 'P13', 'P24')],
  dispatcher: employee('DISPATCHER', 'D02', 'D15', 'D07'),
};

test("on the player's flights, the dispatcher's bonus also raises the pilots' bonuses", () => {
  // The pilots' pay factor is 1.5, including 0.05 from the player's level, and the dispatcher adds
  // 0.24 of that: 3600 instead of 2400. P13 and P24 count elsewhere, in the weather factor of 1.65
  // and the continent bonus. The sum of 12,500 core, 6500 weather, 8600 skills and 5000 airport is
  // 32,600, and the premium multiplies all of it.
  expect(calcMissionSettlement({ ...flight, crew, premiumRewardMultiplier: 1.1, extraPilotPayPct: 0.05 }, noLuck)).toMatchObject({
    weatherBonus: 6500,
    continentBonus: 1500,
    pilotSkillBonus: 5000,
    dispatcherSkillBonus: 3600,
    skillBonus: 8600,
    levelBonus: 0,
    rewardBeforePremium: 32_600,
    rewardAfterPremium: 35_860,
    airportBonusAfterPremium: 5500,
  });
});

test('if a hired crew flies without the player, the bonuses of the pilots and the dispatcher are added, not multiplied', () => {
  const alone = { ...flight, crew, rewardBonusMode: 'additive', premiumRewardMultiplier: 0.9, extraBaseBonusPct: 0.05 } as const;
  // Every share is taken from the base reward alone, so the premium of 0.9 costs 1000, not a tenth
  // of the total. 12,500 + 6500 + 6900 + 500 − 1000 = 25,400. The arrival airport type is still
  // set in the input, but this mode ignores it. `closeTo` allows for the floating-point error of
  // summed fractions.
  expect(calcMissionSettlement(alone, noLuck)).toMatchObject({
    skillMult: expect.closeTo(1.69),
    pilotSkillBonus: 4500,
    dispatcherSkillBonus: 2400,
    skillBonus: 6900,
    levelBonus: 500,
    airportBonus: 0,
    premiumBonus: -1000,
    rewardAfterPremium: 25_400,
    criticalBonus: 0,
  });
});

test('each further discount on fuel applies to the price that is already reduced', () => {
  const saving = { pilots: [employee('PILOT', 'P01'), employee('PILOT', 'P01')] };
  const settled = calcMissionSettlement(
    {
      ...flight,
      actualFlightHours: 1.5,
      fuelBurnLph: 120,
      crew: saving,
      fuelCouponDisc: 0.1,
      fuelDiscRate: 0.15,
      extraFuelDiscMult: 0.05,
    },
    noLuck,
  );
  // The full price of the fuel is 229 dollars. Both pilots and the coupon save 10 % each, which leaves `rawFuel`. The region and
  // hub save another 15 %, and the player's level 5 %, which leaves `fuelCost`.
  expect(settled).toMatchObject({ rawFuel: 167, fuelCost: 135 });
});

test("a pilot's skill can double the reward, but not the fuel cost", () => {
  const lucky = { ...flight, crew: { pilots: [employee('PILOT', 'P07')] } };
  // The chance is 0.07 and the comparison is strict, so 0.069 wins and 0.07 doesn't. In this mode
  // the doubling appears only in `netEarned`, and `criticalBonus` stays 0.
  expect(calcMissionSettlement(lucky, { rng: () => 0.069 })).toMatchObject({
    isCritical: true,
    netEarned: 42_000 - 254,
    criticalBonus: 0,
  });
  expect(calcMissionSettlement(lucky, { rng: () => 0.07 })).toMatchObject({ isCritical: false });
  // Without the airport bonus the reward is 16,000. The additive mode reports the second 16,000 as
  // `criticalBonus`.
  expect(calcMissionSettlement({ ...lucky, rewardBonusMode: 'additive' }, { rng: () => 0 })).toMatchObject({
    criticalBonus: 16_000,
    netEarned: 32_000 - 254,
  });
  const neverAsked = () => {
    throw new Error('ASKED');
  };
  // With no P07 in the crew, the draw must not happen at all, so a caller's sequence of random
  // numbers isn't advanced.
  expect(calcMissionSettlement(flight, { rng: neverAsked }).isCritical).toBe(false);
});

// The worse end decides when the two differ: IFR with LIFR pays 1.8, the factor for LIFR at one
// end.
test.each([
  ['LIFR', 'LIFR', 2],
  ['IFR', 'LIFR', 1.8],
  ['IFR', 'MVFR', 1.3],
  ['MVFR', 'MVFR', 1.2],
  ['', null, 1],
] as const)(
  'bad weather raises the pay (weather at the departure: %s, at the arrival: %s, factor: %d)',
  (departure, arrival, factor) => {
    expect(calcWeatherMult(departure, arrival)).toBe(factor);
  },
);
