import { expect, test } from 'vitest';
import {
  getEligibleShortNames,
  missionReferenceCandidates,
  pickAircraftTypeForOffer,
  selectMissionAircraft,
} from './aircraftChoiceForOffer.ts';
import { exampleAircraftType, exampleAirliner, exampleOwnedAircraft } from './testAircraft.ts';

const four = exampleAircraftType();
const vip = exampleAircraftType({ aircraft_id: 'X1', short_name: 'VIP', vip_eligible: 1 });
const freighter = exampleAircraftType({ aircraft_id: 'X2', short_name: 'BOX', max_pax: 0 });
const catalogue = [four, vip, freighter, exampleAirliner, exampleAircraftType({ aircraft_id: 'X3', mission_dist_min_nm: null })];

test.each([
  ['PAX', 100, 'small_airport', ['EX4', 'VIP']],
  ['Training', 100, 'small_airport', ['EX4', 'VIP']],
  ['VIP', 100, 'small_airport', ['VIP']],
  ['Cargo', 680, 'medium_airport', ['EX4', 'VIP', 'BOX']],
  ['Cargo', 681, 'medium_airport', []],
  ['Cargo', 100, 'large_airport', []],
] as const)('only suitable aircraft types can fly a %s mission of %i NM to a %s', (type, distance, airport, names) => {
  expect(missionReferenceCandidates(catalogue, 'Single', type, distance, airport).map((row) => row.short_name)).toEqual(names);
});

test('the load and the pay of an offer are calculated for the aircraft that the player has boarded, if its class fits the offer', () => {
  const fleet = [exampleOwnedAircraft({ id: 1 }), exampleOwnedAircraft({ id: 2, aircraft_id: 'X1' })];
  const select = (assigned: number | null, missionId: string) =>
    selectMissionAircraft(fleet, fleet, [four, vip], assigned, 'Single', missionId)?.id;

  expect(select(2, 'b')).toBe(2);
  // The character code of "a" is odd, so the second aircraft is chosen.
  expect(select(null, 'a')).toBe(2);
  expect(select(9, 'b')).toBe(1);
  expect(selectMissionAircraft(fleet, [], [four], null, 'Single', 'a')).toBeNull();
  expect(pickAircraftTypeForOffer([four, vip], null, 'a')).toBe(vip);
  expect(pickAircraftTypeForOffer([four, vip], fleet[0] ?? null, 'a')).toBe(four);
});

test("the card of an offer names the company's aircraft types that can fly the mission", () => {
  const owned = new Set(['SP002', 'X2', 'AL002']);
  expect(getEligibleShortNames(100, 'Single', 'PAX', catalogue, owned)).toEqual(['EX4']);
  expect(getEligibleShortNames(100, 'Single', 'Cargo', catalogue, owned)).toEqual(['EX4', 'BOX']);
  expect(getEligibleShortNames(null, 'Single', 'PAX', catalogue, owned)).toEqual([]);
});
