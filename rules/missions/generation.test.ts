/*
 * Pins the random choices behind mission offers by passing fixed numbers as `rng`. The first table
 * tests the choice of type alone, and the last test runs whole batches, in which airports are
 * filtered, drawn by distance and turned into offers.
 */
import { expect, test } from 'vitest';
import { generatePerAircraftMissionCandidates, type MissionBatchInput, pickMissionCandidateType } from './generation.ts';

const rules = { canPax: true, canCargo: true, vipEligible: true, d05CargoBonus: 0, d06PaxBonus: 0, d09LoadFactorFloor: 0 };

// The number is scaled to the sum of the remaining weights, which are then subtracted in order
// until nothing is left. 0.65 gives 65 - 32 - 33 = 0, still PAX, while 0.66 leaves 1 for VIP.
// Without passengers, VIP drops out too.
test.each([
  ['Multi', {}, 0.32, 'Cargo'],
  ['Multi', {}, 0.65, 'PAX'],
  ['Multi', {}, 0.66, 'VIP'],
  ['Airliner', {}, 0.999, 'PAX'],
  ['Multi', { canPax: false }, 0.999, 'Cargo'],
  ['Multi', { canCargo: false }, 0.48, 'PAX'],
  // With the bonus, the chance of cargo is 48 in 116 instead of 32 in 100.
  ['Multi', { d05CargoBonus: 0.5 }, 0.41, 'Cargo'],
  // The bonus for passengers also applies to VIPs. Of 134 chances, cargo has 32, passengers have 49.5, and VIPs 52.5.
  ['Multi', { d06PaxBonus: 0.5 }, 0.61, 'VIP'],
  ['Multi', { canPax: false, canCargo: false }, 0, null],
] as const)(
  'a random number decides the type of an offered mission (aircraft class: %s, rules: %o, random number: %d, type: %s)',
  (category, change, chance, type) => {
    expect(pickMissionCandidateType({ ...rules, ...change, category }, () => chance)).toBe(type);
  },
);

const from = { icao: 'AAAA', type: 'small_airport', lat: 0, lon: 0 } as const;
/** Returns an airport on the equator, where one degree of longitude is 60 NM. */
const at = (icao: string, lon: number, type: 'small_airport' | 'large_airport' = 'small_airport') => ({
  icao,
  type,
  lat: 0,
  lon,
});
/**
 * The distances are about 30, 120, 120, 360, 240 and 1200 NM. The class Single spans 50 to 600 NM,
 * so NEAR and FARR fall outside by default.
 */
const batch: MissionBatchInput = {
  idPrefix: 'ai-7',
  departure: from,
  airports: [from, at('NEAR', 0.5), at('BBBB', 2), at('TWIN', 2), at('CCCC', 6), at('HUBB', 4, 'large_airport'), at('FARR', 20)],
  category: 'Single',
  hubIcao: null,
  profile: 'medium',
  rules,
  count: 9,
};
const sources = { rng: () => 0, pickCargoLabel: () => 'Mail' };
const arrivals = (change: Partial<MissionBatchInput>) =>
  generatePerAircraftMissionCandidates({ ...batch, ...change }, sources).map(({ arrival }) => arrival);

test('each airport within reach gets at most one offer', () => {
  // Nine offers are requested, but each draw removes its airport from the pool, so the batch ends
  // after three.
  expect(arrivals({})).toEqual(['BBBB', 'TWIN', 'CCCC']);
  expect(arrivals({ distMinNm: 10, rangeNm: 200 })).toEqual(['NEAR', 'BBBB', 'TWIN']);
  expect(arrivals({ allowedAirportTypes: 'small,large', hubIcao: 'HUBB' })).toEqual(['BBBB', 'TWIN', 'HUBB', 'CCCC']);
  // Null means an unreadable list and permits no airport, whereas an absent value falls back to
  // the types of the class.
  expect(arrivals({ allowedAirportTypes: null })).toEqual([]);
  // With 0.25 for each draw, the load factor is 0.3 + 0.25 * 0.7 = 0.475, and the variation is
  // 0.875 + 0.25 * 0.25 = 0.9375.
  expect(generatePerAircraftMissionCandidates({ ...batch, count: 1 }, { ...sources, rng: () => 0.25 })).toEqual([
    {
      id: 'ai-7-CCCC-0',
      departure: 'AAAA',
      arrival: 'CCCC',
      missionType: 'Cargo',
      aircraftCategory: 'Single',
      loadFactor: 0.475,
      variation: 0.9375,
      appearOffsetMin: 0,
      durationOffsetMin: 0,
      cargoLabel: 'Mail',
    },
  ]);
});
