import { afterEach, expect, test, vi } from 'vitest';
import { getLastMondayUtc, parseServerTimeMs } from './times.ts';

afterEach(() => vi.unstubAllEnvs());

test('a time without a zone is read as UTC, wherever the player lives', () => {
  vi.stubEnv('TZ', 'Asia/Seoul');
  expect(parseServerTimeMs('2025-03-17 08:30:00')).toBe(Date.UTC(2025, 2, 17, 8, 30));
  expect(parseServerTimeMs('2025-03-17T08:30:00+09:00')).toBe(Date.UTC(2025, 2, 16, 23, 30));
  expect(parseServerTimeMs('soon')).toBeNaN();
});

test.each([
  ['2026-05-03T23:59:59Z', '2026-04-27'],
  ['2026-05-04T00:00:00Z', '2026-05-04'],
  ['2026-05-06T12:00:00Z', '2026-05-04'],
])('the week that contains %s began on Monday, %s', (now, monday) => {
  expect(getLastMondayUtc(Date.parse(now))).toBe(monday);
});
