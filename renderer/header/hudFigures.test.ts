/*
 * Pins down the exact texts and sums behind the bar at the top, mostly at the edges where rounding
 * or a change of unit decides the result. Each table feeds one formatter with plain values, and
 * the countdown gets a fixed time instead of the clock. The last two tests also run the real rules
 * for interest, salaries and fleet size, so a changed rate there fails here.
 */
import { expect, test } from 'vitest';
import { fleetCapacity } from '../../rules/company/fleetCapacity.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import { estimateWeeklyExpense, formatExpense, formatSimRate, formatUtcOffset, getCountdownToSettlement } from './hudFigures.ts';

// The unit is chosen before rounding: 999,999 is below a million, so it is divided by 1000, and
// 999.999 becomes 1000.0K.
test.each([
  [0, '-0.0K'],
  [500, '-0.5K'],
  [999_999, '-1000.0K'],
  [1_500_000, '-1.5M'],
  [2_000_000_000, '-2.0B'],
])('weekly costs of %s are shown as %s', (amount, text) => {
  expect(formatExpense(amount)).toBe(text);
});

// Seconds are dropped, and exactly 60 minutes still count as minutes. At 61 minutes the text
// switches to whole hours and loses the odd minute.
test.each([
  ['2026-03-01T10:45:59Z', '45m'],
  ['2026-03-01T11:00:00Z', '60m'],
  ['2026-03-01T11:01:00Z', '1h'],
  ['2026-03-02T11:00:00Z', '1d 1h'],
  ['2026-03-01T09:00:00Z', '0m'],
  ['', '—'],
])('at 10:00 on 1 March 2026, the time until a settlement at %s is shown as %s', (due, text) => {
  expect(getCountdownToSettlement(due, parseServerTimeMs('2026-03-01T10:00:00Z'))).toBe(text);
});

// Rates below 1 stay unrounded, because rounding could turn slow motion into x0.
test.each([
  [0.5, 'x0.5'],
  [1.2, 'x1'],
  [4, 'x4'],
  [0, null],
  [Number.NaN, null],
  [undefined, null],
])('a simulation rate of %s is shown as %s', (rate, text) => {
  expect(formatSimRate(rate)).toBe(text);
});

test.each([
  [9, 'UTC+9'],
  [-5, 'UTC-5'],
  [5.75, 'UTC+5.75'],
  [0, 'UTC+0'],
])('a difference to UTC of %s hours is shown as %s', (hours, text) => {
  expect(formatUtcOffset(hours)).toBe(text);
});

type Staff = Parameters<typeof estimateWeeklyExpense>[0]['employees'];
const pilot = { role: 'PILOT', status: 'ASSIGNED', grade: 'C', current_rating: 'Single', assigned_aircraft_id: 1 };

test('the weekly costs consist of the loan interest, the office rent, and the salaries of employees who are at work', () => {
  // Only the first pilot adds to the 1000 of salaries: the second has no aircraft, and the third
  // is on strike.
  const staff = [pilot, { ...pilot, assigned_aircraft_id: null }, { ...pilot, status: 'STRIKE' }] as unknown as Staff;
  const week = { loanAmount: 100_000, officeRent: 4000 };
  // The interest on 100,000 is 10% for grade C and 6% for grade S.
  expect(estimateWeeklyExpense({ ...week, grade: 'C', employees: staff })).toBe(10_000 + 1000 + 4000);
  expect(estimateWeeklyExpense({ ...week, grade: 'S', employees: [] })).toBe(6000 + 4000);
});

test('the level of the office determines how many aircraft the company can have', () => {
  expect([1, 4, 9].map((level) => fleetCapacity(level, []))).toEqual([5, 50, 5]);
});
