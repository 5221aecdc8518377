/*
 * Checks the experience for a flight from the inside out: flight time alone, then with weather and
 * landing, then with the boosts of a mission. Each figure can be worked out by hand from the
 * tables and factors in `missionXp.ts`, so a change to one of those moves the results here.
 */
import { expect, test } from 'vitest';
import { buildXp, calcMissionTimeXp, calcMissionXp } from './missionXp.ts';

// 1.5 hours give 100 for the first hour and half of 140 for the second, 170 in all. The 6000
// expected minutes keep the cap of 120 % out of reach.
test.each([
  [0.5, 50],
  [1, 100],
  [1.5, 170],
  [3, 420],
  [6, 1200],
  [7, 1480],
  [10, 2200],
  [15, 3000],
  [17, 3200],
])('%d hours of flight earn %i XP, and half as many on a competitive contract', (hours, xp) => {
  expect(calcMissionTimeXp(hours * 60, 6000)).toBe(xp);
  expect(calcMissionTimeXp(hours * 60, 6000, true)).toBe(xp / 2);
});

test('flight time beyond 120 % of the expected time earns no experience', () => {
  // Of the 300 minutes only 120 count: 100 + 140 = 240.
  expect(calcMissionTimeXp(300, 100)).toBe(240);
  expect(calcMissionTimeXp(300, 0)).toBe(0);
  expect(calcMissionTimeXp(-5, 100)).toBe(0);
});

test('bad weather and a soft landing raise the experience for a flight', () => {
  const flown = { departureWeather: null, arrivalWeather: 'LIFR', flownMin: 60, expectedMin: 60, landingGrade: 'Good' } as const;
  // 100 for the hour, 80 for LIFR and 15 for the landing.
  expect(calcMissionXp(flown)).toBe(195);
  // Six minutes earn 10, and the crash takes 30, so the sum of -20 is raised to 0.
  expect(calcMissionXp({ ...flown, arrivalWeather: null, flownMin: 6, landingGrade: 'Crash' })).toBe(0);
});

// The flight below earns 100 + 30 = 130, and the staff's 0.1 makes that 143. With two hours flown
// and one expected, 72 minutes count: 100 + 28 + 30 = 158.
test.each([
  ['a booster and HR staff multiply the experience', { xpBoostMult: 1.5 }, {}, { xpBase: 130, xpGained: 215 }],
  [
    'only the time counted until the completion earns experience',
    {},
    { timing: { started: true, elapsedSec: 9999, settledSec: 3600 } },
    { xpBase: 130, xpGained: 143 },
  ],
  [
    'two hours of flight where one hour was expected',
    {},
    { timing: { started: true, elapsedSec: 7200, settledSec: null } },
    { xpBase: 158, xpGained: 174 },
  ],
  [
    'two hours of flight over an unknown distance',
    {},
    { timing: { started: true, elapsedSec: 7200, settledSec: null }, distanceNm: null },
    { xpBase: 270, xpGained: 297 },
  ],
  [
    'a contract made after the rebalance',
    { isCompetitive: true, competitiveCreatedAt: '2026-10-23 13:30:00' },
    {},
    { xpBase: 40, xpGained: 44 },
  ],
])('the experience for a flight depends on its time, distance and boosts: %s', (_, mission, change, gained) => {
  const flight = {
    departureWeather: null,
    arrivalWeather: 'VFR',
    landingGrade: 'Excellent',
    timing: { started: true, elapsedSec: 3600, settledSec: null },
    distanceNm: 150,
    cruiseSpeedKts: 150,
  } as const;
  expect(buildXp(mission, { ...flight, ...change }, 0.1)).toEqual(gained);
});
