import { expect, test } from 'vitest';
import { createServerTimeClock } from './serverTimeClock.ts';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

test.each<[string, ahead: number, jump: number, slept: number]>([
  ['a clock ten days ahead is corrected', 10 * DAY, -10 * DAY, 0],
  ['a clock nine hours behind is corrected', -9 * HOUR, 9 * HOUR, 0],
  ['a correct clock is put back', 0, -HOUR, 0],
  ['the machine sleeps for a night', 0, 8 * HOUR, 8 * HOUR],
  ['the machine sleeps for a night, its clock an hour ahead', HOUR, 8 * HOUR, 8 * HOUR],
])('the game still computes the exact server time when %s', (_, ahead, jump, slept) => {
  let [time, passed] = [Date.UTC(2026, 11, 1), 0];
  let [shown, sleep] = [ahead, 0];
  const clock = createServerTimeClock({ now: () => time + shown, monotonicNow: () => passed });
  clock.set(time);
  [time, passed] = [time + HOUR, passed + HOUR];
  expect([clock.now(), clock.isDoubtful()]).toEqual([time, false]);
  [shown, sleep] = [ahead + jump - slept, slept];
  time += sleep;
  expect([clock.now(), clock.isDoubtful()]).toEqual([time, true]);
  clock.set(time);
  expect([clock.now(), clock.isDoubtful()]).toEqual([time, false]);
});
