import { expect, test } from 'vitest';
import { parseServerTimeMs } from './serverTime.ts';

// The clock of the machine that runs the test must not matter.
process.env.TZ = 'Asia/Seoul';

test.each([
  ['2026-10-23 15:25:00', '2026-10-23T15:25:00.000Z'],
  ['2026-10-23T15:25:00.250', '2026-10-23T15:25:00.250Z'],
  ['2026-10-23T15:25:00+09:00', '2026-10-23T06:25:00.000Z'],
])('the server means %s as %s', (raw, utc) => {
  expect(new Date(parseServerTimeMs(raw)).toISOString()).toBe(utc);
});

test('what is no time is no number', () => {
  expect(parseServerTimeMs('soon')).toBeNaN();
});
