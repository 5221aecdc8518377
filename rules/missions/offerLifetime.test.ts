/*
 * Checks that the seconds left are rounded down, also after the offer has expired: half a second
 * becomes 0, and -1799.5 becomes -1800.
 */
import { expect, test } from 'vitest';
import { calcRemainingSeconds } from './offerLifetime.ts';

test.each([
  [30, 0],
  [0, -1800],
  [-30, -3600],
])(
  'a VIP offer lasts for an hour, plus or minus some random minutes (random minutes: %i, seconds left after 90 minutes: %i)',
  (offset, seconds) => {
    expect(calcRemainingSeconds('2026-05-01T10:00:00Z', 'VIP', offset, { now: Date.parse('2026-05-01T11:29:59.500Z') })).toBe(
      seconds,
    );
  },
);
