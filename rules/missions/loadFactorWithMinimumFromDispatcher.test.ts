/*
 * Checks the limits of the load factor first with fixed inputs, then with pairs of random numbers
 * sent through the whole roll.
 */
import { expect, test } from 'vitest';
import {
  applyD09LoadFactorFloor,
  missionLoadFactorBounds,
  rollMissionBaseLoadFactor,
  rollMissionLoadFactor,
} from './loadFactorWithMinimumFromDispatcher.ts';

test("the load factor of an offered mission is never lower than the dispatcher's skill guarantees", () => {
  expect(missionLoadFactorBounds('PAX', 0.5, 0.8)).toEqual({ min: 0.8, max: 0.85 });
  expect(missionLoadFactorBounds('PAX', 0.97, 0)).toEqual({ min: 0.92, max: 1 });
  expect(applyD09LoadFactorFloor(0.5, 1.2)).toBe(1);
  expect(rollMissionBaseLoadFactor('Smuggling', () => 0)).toBe(0.5);

  for (let chance = 0; chance < 1; chance += 0.01) {
    // The first number sets the base load, the second the position between the bounds.
    const draws = [chance, 1 - chance];
    const load = rollMissionLoadFactor('PAX', 0.8, () => draws.shift() ?? 0);
    expect(load).toBeGreaterThanOrEqual(0.8);
    expect(load).toBeLessThanOrEqual(1);
  }
  // The base of 0.65 is raised to 0.8, and half of the way to 0.85 is 0.825.
  expect(rollMissionLoadFactor('PAX', 0.8, () => 0.5)).toBe(0.825);
});
