import { expect, test } from 'vitest';
import { parseServerTimeMs } from '../../rules/times.ts';
import { expectedFlightTimeText, remainingText } from './contractTimes.ts';

test('the board shows flight times and remaining times in hours and minutes', () => {
  expect(expectedFlightTimeText(5400)).toBe('01h 30m');
  expect(expectedFlightTimeText(30)).toBe('00h 01m');
  const now = parseServerTimeMs('2026-05-01T12:00:00Z');
  const left = (ms: number) => remainingText(new Date(now + ms).toISOString(), now);
  expect([59_000, 3_659_001, -1].map(left)).toEqual(['0m', '1h 1m', '0m']);
  expect(remainingText('soon', now)).toBe('—');
});
