import { expect, test } from 'vitest';
import { calcMissionTimeXp, calcMissionXp } from './missionXp.ts';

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
])('%d hours earn %i XP, and half of it on a competitive contract', (hours, xp) => {
  expect(calcMissionTimeXp(hours * 60, 6000)).toBe(xp);
  expect(calcMissionTimeXp(hours * 60, 6000, true)).toBe(xp / 2);
});

test('time earns up to a fifth more than expected', () => {
  expect(calcMissionTimeXp(300, 100)).toBe(240);
  expect(calcMissionTimeXp(300, 0)).toBe(0);
  expect(calcMissionTimeXp(-5, 100)).toBe(0);
});

test('weather and landing count, but never below zero', () => {
  const flown = { departureWeather: null, arrivalWeather: 'LIFR', flownMin: 60, expectedMin: 60, landingGrade: 'Good' } as const;
  expect(calcMissionXp(flown)).toBe(195);
  expect(calcMissionXp({ ...flown, arrivalWeather: null, flownMin: 6, landingGrade: 'Crash' })).toBe(0);
});
