import { expect, test } from 'vitest';
import {
  createMissionXpTiming,
  freezeMissionXpTiming,
  getWholeSecondsEarningXp,
  observeMissionXpTiming,
  restoreMissionXpTiming,
  sampleMissionXpTiming,
} from './flightTimeEarningXp.ts';

test('flight time earns experience only while telemetry arrives, and only after the first movement', () => {
  let timing = createMissionXpTiming();
  const counted = (at: number, allowed: boolean, mayStart = false) => {
    const observed = observeMissionXpTiming(timing, at, allowed, mayStart);
    timing = observed.timing;
    return [timing.elapsedSec, observed.isDue];
  };
  expect(counted(0, true)).toEqual([0, false]);
  expect(counted(1000, true)).toEqual([0, false]);
  expect(counted(2000, true, true)).toEqual([0, true]);
  expect(counted(6900, true)).toEqual([4.9, false]);
  expect(counted(9000, true)).toEqual([7, true]);
  // Neither a gap in the telemetry nor a pause counts as flight time.
  expect(counted(14_001, true)).toEqual([7, true]);
  expect(counted(15_001, false)).toEqual([7, false]);
  expect(counted(16_001, true)).toEqual([7, false]);
  expect(counted(16_901, true)).toEqual([7.9, false]);

  expect(getWholeSecondsEarningXp(sampleMissionXpTiming(timing, 17_000))).toBe(7);
  timing = freezeMissionXpTiming(timing, 18_000);
  expect(timing.settledSec).toBe(8);
  expect(freezeMissionXpTiming(timing, 20_000).settledSec).toBe(8);
  expect(counted(20_000, true)).toEqual([8.999, false]);
});

test("reading the value of the experience timer doesn't start the timer", () => {
  const { timing } = observeMissionXpTiming(createMissionXpTiming(), 0, true);
  expect(sampleMissionXpTiming(timing, 4000)).toEqual(createMissionXpTiming());
});

test.each([
  [
    { started: true, elapsedSec: 90.5, settledSec: 90 },
    { started: true, elapsedSec: 90.5, settledSec: 90 },
  ],
  [
    { started: true, elapsedSec: -3 },
    { started: true, elapsedSec: 0, settledSec: null },
  ],
  [{ settledSec: 'abc' as unknown as number }, { started: false, elapsedSec: 900, settledSec: 0 }],
  [undefined, { started: true, elapsedSec: 900, settledSec: null }],
])(
  'the flight time is restored from the save, and invalid values are replaced (stored: %o, restored: %o)',
  (stored, restored) => {
    expect(restoreMissionXpTiming(stored, true, 900)).toEqual(restored);
  },
);

test("the time in which the program was closed doesn't count as flight time", () => {
  const restored = restoreMissionXpTiming({ started: true, elapsedSec: 60, settledSec: null });
  const { timing } = observeMissionXpTiming(restored, 500, true);
  expect(observeMissionXpTiming(timing, 1500, true).timing.elapsedSec).toBe(61);
});
