/*
 * Checks the steps that turn a flight into dollars: load factor to passengers or kilograms, load
 * to fare, and fare to base reward under the cash policy in force. The functions under test are
 * pure and take the time as an argument, so the cases share no state and can run in any order.
 * Expected amounts are written as literals, so a changed rate, rounding step or policy date shows
 * up as a failing case.
 */
import { expect, test } from 'vitest';
import { parseServerTimeMs, type ServerMs } from '../times.ts';
import {
  applyCashRewardPolicy,
  calcReward,
  canComputeRewardWithoutServer,
  cashRewardPolicyAt,
  missionPassengerCount,
  resolveMissionAircraftCategory,
  resolveMissionBaseReward,
} from './baseRewardByAircraftCategory.ts';

// The load factor is clamped to 0..1, so 1.4 still gives 12 passengers, and NaN counts as 0. With
// known seats at least one passenger flies. Without them the load is taken of 3 seats: 0.5 x 3 =
// 1.5, rounded to 2.
test.each([
  [12, 0.3, 4],
  [1, 0.1, 1],
  [null, 0.5, 2],
  [12, 1.4, 12],
  [12, Number.NaN, 1],
])('a mission in an aircraft with %s seats and a load factor of %d has %i passengers', (seats, load, passengers) => {
  expect(missionPassengerCount(seats, load)).toBe(passengers);
});

// "Drone" has no rate of its own, so the fallback of 1.4 applies: 200 x 1.4 x 10 x 1.3 = 3640.
test.each([
  // 200 NM x 1.8 dollars x 6 passengers x 1.1 for the variation x 1.5 for a VIP
  ['VIP', 1.1, 0.8, 'Turboprop', 8, 900, 3564],
  ['PAX', 1.0005, 0.5, 'Turboprop', 9, null, 1801],
  ['Charter', 1, 1, 'Drone', 10, null, 3640],
  // When the capacity isn't known, a full load is 400 kg. The smallest load is one kilogram.
  ['Cargo', 1, 0.5, 'Jet', null, null, 168],
  ['Cargo', 1, 0.001, 'Single', null, 100, 5],
  // Half of 1001 kg is rounded to 501 kg.
  ['Smuggling', 1.0999, 0.5, 'Multi Piston', null, 1001, 8817],
  ['Training', 1, 1, 'Airliner', 150, 15_000, 0],
] as const)(
  "the fare of a %s flight of 200 NM is calculated from its load and the aircraft's category",
  (type, variation, load, category, seats, cargoKg, fare) => {
    expect(calcReward(200, type, variation, load, category, seats, cargoKg)).toBe(fare);
  },
);

// The policy starts at 15:25:00 UTC inclusive. Times without a zone count as UTC, while
// 00:24:59+09:00 is 15:24:59 UTC, one second too early.
test.each([
  [Date.parse('2026-10-23T15:24:59.999Z'), 'legacy'],
  [new Date('2026-10-23T15:25:00Z'), 'jet-airliner-cash-v1'],
  ['2026-10-23 15:25:00', 'jet-airliner-cash-v1'],
  ['2026-10-23T15:24:59.999', 'legacy'],
  ['2026-10-24T00:24:59+09:00', 'legacy'],
  ['soon', 'legacy'],
  [null, 'legacy'],
])('the date decides by which pay rules a flight is paid (date: %s, rules: %s)', (instant, version) => {
  expect(cashRewardPolicyAt(instant)).toBe(version);
});

test('since the pay rules changed, flights with airliners earn less, unless the server signed the offer earlier', () => {
  const now = parseServerTimeMs('2026-10-23T15:25:00Z');
  const offer = { resolvedCategory: 'Airliner', rewardCategory: 'Airliner' } as const;

  // 1005 x 0.7 = 703.5, which rounds up to 704.
  expect(resolveMissionBaseReward(offer, 1005, { now })).toBe(704);
  expect(resolveMissionBaseReward(offer, 1005, { now: (now - 1) as ServerMs })).toBe(1005);
  expect(resolveMissionBaseReward({ ...offer, token: 't', cashPolicyVersion: 'legacy' }, 1005, { now })).toBe(1005);
  // A signed offer without a policy version counts as "legacy", whatever the time is.
  expect(resolveMissionBaseReward({ ...offer, token: 't' }, 1005, { now })).toBe(1005);
  // The reward category takes precedence over the resolved one, and turboprops have no reduced
  // rate.
  expect(resolveMissionBaseReward({ ...offer, rewardCategory: 'Turboprop' }, 1005, { now })).toBe(1005);
  expect(applyCashRewardPolicy(1000, 'ai', 'Airliner', 'jet-airliner-cash-v1')).toBe(750);
  expect(() => applyCashRewardPolicy(1000, 'ai', 'Jet', 'v9')).toThrow('UNKNOWN_CASH_REWARD_POLICY');
  const signed = { token: 't', cashPolicyVersion: 'v9' };
  expect([signed, { ...signed, cashPolicyVersion: undefined }, {}].map(canComputeRewardWithoutServer)).toEqual([
    false,
    true,
    true,
  ]);
});

// The contract's class counts only when the mission is marked as competitive. Otherwise the
// resolved category comes before the aircraft's own.
test.each([
  [{ isCompetitive: true, competitiveRequiredClass: 'MULTI_PISTON', aircraftCategory: 'Jet' }, 'Multi Piston'],
  [{ competitiveRequiredClass: 'MULTI_PISTON', aircraftCategory: 'Jet', resolvedCategory: 'Multi' }, 'Multi'],
  [{ aircraftCategory: 'Jet' }, 'Jet'],
  [{}, 'Single Piston'],
] as const)(
  "the aircraft category of a mission is read from the mission's data (data: %o, category: %s)",
  (mission, category) => {
    expect(resolveMissionAircraftCategory(mission)).toBe(category);
  },
);

test('a competitive contract pays the reward that was fixed when the contract was claimed', () => {
  const contract = { isCompetitive: true, competitiveRequiredClass: 'JET', reward: 900 } as const;
  const now = parseServerTimeMs('2027-01-01');
  expect(resolveMissionBaseReward({ ...contract, competitiveBaseRewardOverride: 1234 }, 1, { now })).toBe(1234);
  // Without an override the stored reward is paid in full: the jet rate of 0.85 isn't applied, and
  // the calculated fare of 1 is ignored.
  expect(resolveMissionBaseReward(contract, 1, { now })).toBe(900);
});
