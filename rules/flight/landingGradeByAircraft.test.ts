import { expect, test } from 'vitest';
import { landingGrades, type MissionType } from '../records/mission.ts';
import {
  type AircraftGroupForLandingGrade,
  deriveLandingGrade,
  evaluateLandingGrade,
  landingGroupForAircraft,
} from './landingGradeByAircraft.ts';

test.each<
  [
    name: string,
    missionType: MissionType,
    p09: number,
    relaxation: number,
    group: AircraftGroupForLandingGrade | null,
    limits: number[],
  ]
>([
  ['passengers in a jet, halves rounded up', 'PAX', 0, 0, 'JET', [143, 257, 428, 570, 855, 1425]],
  ['a VIP in a light aircraft', 'VIP', 0, 0, 'LIGHT', [90, 180, 315, 450, 810, 1350]],
  ['an experienced player in a heavy airliner', 'PAX', 0, 0.1, 'HEAVY', [230, 366, 575, 732, 940, 1568]],
  ['a skilled pilot, aircraft not recognised', 'Cargo', 0.2, 0.1, null, [195, 325, 520, 780, 1170, 1950]],
])(
  'the vertical speed that each landing grade allows depends on the aircraft, the mission and the pilot: %s',
  (_, missionType, p09, relaxation, group, limits) => {
    for (const [i, limit] of limits.entries()) {
      expect(evaluateLandingGrade(-limit, missionType, p09, relaxation, group)).toBe(landingGrades[i]);
      expect(evaluateLandingGrade(limit + 1, missionType, p09, relaxation, group)).toBe(landingGrades[i + 1]);
    }
  },
);

test("a landing whose touchdown wasn't measured is never graded as a crash", () => {
  expect(evaluateLandingGrade(null, 'PAX')).toBe('Firm');
  expect(evaluateLandingGrade(Number.NaN, 'PAX')).toBe('Firm');
  expect(deriveLandingGrade(0, { missionType: 'PAX' }, null)).toBe('Firm');
  expect(deriveLandingGrade(0, { missionType: 'Training', isCheckRide: true }, null)).toBe('Excellent');
});

test('only some airliners count as heavy aircraft, whose landings are graded more mildly', () => {
  expect(landingGroupForAircraft({ category: 'Airliner', aircraft_id: 'AL002' })).toBe('AIRLINER');
  expect(landingGroupForAircraft({ category: 'Airliner', aircraft_id: 'AL021' })).toBe('HEAVY');
  expect(landingGroupForAircraft({ category: 'Military', aircraft_id: 'AL021' })).toBeNull();
});
