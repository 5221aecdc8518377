import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { calcLocalStr, getLocalTimeOfDay } from './airportTime.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ['18:59', 'night'],
  ['19:00', 'evening'],
  ['21:00', 'day'],
  ['08:30', 'day'],
  ['09:00', 'evening'],
  ['12:00', 'night'],
])('the time of day in a cockpit follows the local clock: at %s UTC it is %s in Korea', (time, expected) => {
  vi.setSystemTime(`2026-05-01T${time}:00Z`);
  expect(getLocalTimeOfDay('KR', null, null)).toBe(expected);
});

test('an airport’s local time follows its country, or its longitude if the country is unknown', () => {
  expect(calcLocalStr('KR', 35, 129, '23:30')).toBe('08:30');
  expect(calcLocalStr(null, null, -74, '03:10')).toBe('22:10');
});
