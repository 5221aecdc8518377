import { beforeAll, expect, test, vi } from 'vitest';
import {
  describeLanding,
  fmtDate,
  formatCareerDuration,
  formatEarned,
  formatFlightDuration,
  getDayNight,
} from './flightTexts.ts';

beforeAll(() => vi.stubEnv('TZ', 'Asia/Seoul'));

test.each([
  [0, '0:00', '0m'],
  [59.99, '0:59', '59m'],
  [-5, '0:00', '0m'],
  [Number.NaN, '0:00', '0m'],
  [60, '1:00', '1h'],
  [65, '1:05', '1h 5m'],
  [1500, '25:00', '25h'],
])('%d minutes are written as %s in the logbook, and as %s in the career’s totals', (minutes, logged, career) => {
  expect([formatFlightDuration(minutes), formatCareerDuration(minutes)]).toEqual([logged, career]);
});

test.each([
  ['09', 127, 'D'],
  ['09', -75, 'N'],
  ['06', 0, 'D'],
  ['05', 0, 'N'],
  ['18', 0, 'D'],
  ['19', 0, 'N'],
  ['01', -180, 'D'],
  // Halfway between two time zones, the eastern one counts.
  ['05', 7.5, 'D'],
  ['06', -7.5, 'D'],
])('at %s:59 UTC a flight from longitude %d° is marked %s (D for day, N for night)', (hour, longitude, mark) => {
  expect(getDayNight(`2026-03-06 ${hour}:59:00`, longitude)).toBe(mark);
});

test('a flight’s time without a time zone is read as UTC, and its date is shown in local time', () => {
  expect([fmtDate('2026-03-06 16:00:00'), fmtDate('2026-03-06T16:00:00Z')]).toEqual(['03/07', '03/07']);
});

test.each([
  ['Normal', null, 'N/A', '#8ba0b8'],
  ['Firm', null, 'N/A', '#8ba0b8'],
  ['Hard', null, 'HARD', '#e67e22'],
  [null, 212.6, 'Nr', '#8ba0b8'],
  ['Smooth', 90, 'Sm', '#8ba0b8'],
  ['toString', 90, 'to', '#8ba0b8'],
])('a landing of grade %s at %s fpm is labelled %s', (landing_grade, landed_fpm, label, color) => {
  expect(describeLanding({ landing_grade, landed_fpm })).toEqual({ label, color });
});

test.each([
  [-1234.4, '−$1,234'],
  [-0.4, '$0'],
  [1234.5, '$1,235'],
])('earnings of %d dollars are written as %s', (earned, text) => expect(formatEarned(earned)).toBe(text));
