import { expect, test } from 'vitest';
import { parseServerTimeMs } from '../times.ts';
import { formatLeaseRemaining, isLeaseExpired, isLeaseTermExpired } from './lease.ts';

const now = parseServerTimeMs('2026-05-01T10:00:00Z');
const inHours = (hours: number) => new Date(now + hours * 3_600_000).toISOString();

test.each([
  ['owned', null, 1, false, false],
  ['in a week', inHours(168), 0, false, false],
  ['in a week, the server asks for the renewal', inHours(168), 1, true, false],
  ['due right now', inHours(0), 0, true, true],
  ['an unreadable time', 'soon', 0, false, false],
] as const)('%s: lease_due_at %s, renewal pending %i', (_, lease_due_at, lease_renewal_pending, mayNotFly, mayRenew) => {
  const aircraft = { lease_due_at, lease_renewal_pending };
  expect(isLeaseExpired(aircraft, now)).toBe(mayNotFly);
  expect(isLeaseTermExpired(aircraft, now)).toBe(mayRenew);
});

test.each([
  ['2026-05-01 11:30:00', '0d 2h'],
  [inHours(49), '2d 1h'],
  [inHours(-5), '0d 0h'],
  ['soon', undefined],
  [null, undefined],
])('a lease due at %s has %s left', (due, text) => {
  expect(formatLeaseRemaining(due, now)).toBe(text);
});
