import { expect, test } from 'vitest';
import { parseServerTimeMs } from '../times.ts';
import { formatLeaseRemaining, isLeaseExpired, isLeaseRenewable } from './lease.ts';

const now = parseServerTimeMs('2026-05-01T10:00:00Z');
const inHours = (hours: number) => new Date(now + hours * 3_600_000).toISOString();

test.each([
  ['an aircraft without a lease', null, 1, 100, false, false],
  ['due in a week', inHours(168), 0, 100, false, false],
  ['due in a week, but the server asks for the renewal', inHours(168), 1, 100, true, false],
  ['due right now', inHours(0), 0, 100, true, true],
  ['due right now, and worn out', inHours(0), 0, 0, true, false],
  ['due at an unreadable time', 'soon', 0, 100, false, false],
] as const)(
  "a leased aircraft can't begin a mission if its lease has ended or the server asks for a renewal (case: %s, end of the lease: %s, renewal requested: %i, remaining life: %i hours, mission blocked: %s)",
  (_, lease_due_at, lease_renewal_pending, life, mayNotFly, mayRenew) => {
    const aircraft = { lease_due_at, lease_renewal_pending, remaining_life_hours: life };
    expect(isLeaseExpired(aircraft, now)).toBe(mayNotFly);
    expect(isLeaseRenewable(aircraft, now)).toBe(mayRenew);
  },
);

test.each([
  ['2026-05-01 11:30:00', '0d 2h'],
  [inHours(49), '2d 1h'],
  [inHours(-5), '0d 0h'],
  ['soon', undefined],
  [null, undefined],
])('the remaining time of a lease that ends at %s is shown as %s', (due, text) => {
  expect(formatLeaseRemaining(due, now)).toBe(text);
});
