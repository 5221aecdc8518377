/*
 * Runs one offer through the whole pay estimate and then changes one aspect at a time: staff and
 * coupon, round trip, or category and signature. The numbers are chosen so that the base is a
 * round 10,000 dollars and the other parts can be read as percentages of it. The cases spread the
 * same offer into new objects, so they don't affect one another.
 */
import { expect, test } from 'vitest';
import type { SkilledEmployee } from '../staff/skillEffectByLevelAndTier.ts';
import { parseServerTimeMs } from '../times.ts';
import { feesExceedPay, previewMissionReward, type RewardPreviewInput } from './rewardPreview.ts';

const employee = (role: 'PILOT' | 'DISPATCHER', skill_id: string): SkilledEmployee => ({
  role,
  grade: 'SSR',
  current_level: 1,
  skills: [{ slot: 0, skill_id, name: '', description: '', value: 0, val_cap: 1 }],
});

const runway = { le_ident: '09', he_ident: '27', length_ft: 3000, width_ft: 60, surface: 'GRE', lighted: 0 } as const;

/** An offer for a flight of 400 NM with ten passengers, from Britain to a small airport in Poland. */
const offer: RewardPreviewInput = {
  mission: {
    id: 'offer',
    title: '',
    description: '',
    departure: 'EGLL',
    arrival: 'EPXX',
    reward: 0,
    missionType: 'PAX',
    aircraftCategory: 'Single',
    variation: 1,
    loadFactor: 1,
  },
  distanceNm: 400,
  departure: { iso_country: 'GB', continent: 'EU' },
  arrival: { iso_country: 'PL', lon: 20, type: 'small_airport', runways: [{ ...runway, lighted: 1 }] },
  type: { category: 'Single Piston', maxPax: 10, cargoCapKg: null, premiumMultiplier: 1 },
  playerLevel: 1,
  captain: null,
  copilot: null,
  dispatcher: null,
  litresPerHour: 100,
  cruiseKts: 100,
  mtowLbs: 2204.62,
};
/**
 * Lies after the switch to lower cash rates for jets and airliners, which the last test depends
 * on.
 */
const now = { now: parseServerTimeMs('2026-12-01T00:00:00Z') };

test('the lines of the reward preview add up to the pay of the flight', () => {
  // The base is 400 NM × 2.5 dollars × 10 passengers. Fuel for four hours costs 400 litres × 1.27
  // = 508. The two fees are listed but not subtracted from `net`.
  expect(previewMissionReward(offer, now)).toMatchObject({
    base: 10_000,
    airportBonus: 5000,
    region: { amount: 1000 },
    reward: 16_000,
    fuelCost: 508,
    landingFee: 70,
    lightingFee: 10,
    net: 15_492,
  });
  const staffed = {
    ...offer,
    mission: { ...offer.mission, fuelCouponDisc: 0.1 },
    playerLevel: 5,
    captain: employee('PILOT', 'P0P'),
    copilot: employee('PILOT', 'P0P'),
    dispatcher: employee('DISPATCHER', 'D02'),
  };
  // Player and pilots add 25 %, and the dispatcher's share is taken from the base raised by this:
  // 12 % of 12,500 is 1500. The coupon cuts the fuel from 508 to 457.2, rounded to 457.
  expect(previewMissionReward(staffed, now)).toMatchObject({
    player: { amount: 500 },
    captain: { amount: 1000 },
    copilot: { amount: 1000 },
    dispatcher: { amount: 1500 },
    reward: 20_000,
    fuelCost: 457,
    fuelSaved: 51,
    net: 19_543,
  });
});

test.each([
  [81, false],
  [80, true],
])('a flight makes a loss if the fees for landing and runway lights use up its pay (pay: %s dollars, loss: %s)', (net, loses) => {
  // The fees are 70 + 10 = 80, and pay that just equals them already counts as a loss.
  expect(feesExceedPay({ ...previewMissionReward(offer, now), net })).toBe(loses);
});

test('a round trip pays both legs plus 20 percent, but the bonus for the airport only once', () => {
  const mission = { ...offer.mission, isRoundTrip: true };
  // 11,000 is the base plus the regional share of one leg; the airport's 5000 is added after
  // doubling and the 20 percent.
  expect(previewMissionReward({ ...offer, mission }, now).reward).toBe(11_000 * 2.4 + 5000);
});

test('an offer keeps the pay rules that applied when the server signed it', () => {
  const jet = { ...offer, type: { ...offer.type, category: 'Jet' } };
  const mission = { ...offer.mission, token: 'signed', cashPolicyVersion: 'legacy' } as const;
  // The jet fare is 400 × 1.85 × 10 = 7400. Unsigned, it follows the rules at `now` and is cut to
  // 85 %; signed as `legacy`, it stays whole.
  expect(previewMissionReward(jet, now).base).toBe(6290);
  expect(previewMissionReward({ ...jet, mission }, now).base).toBe(7400);
});
