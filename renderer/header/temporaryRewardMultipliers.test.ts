/*
 * Follows reward events from the server's list to the two badges, with separate results for
 * experience and cash. Times are passed in as hours of one fixed day, so nothing depends on the
 * real clock. The later tests cover which events a badge lists, and the moments at which its
 * content can change.
 */
import { expect, test } from 'vitest';
import type { TemporaryRewardMultiplier } from '../../rules/records/server/accountCalls.ts';
import { nextRewardEventBoundary, rewardEventBadges, rewardEventNow } from './temporaryRewardMultipliers.ts';

/**
 * The origin is midnight in UTC, so the time zone of the computer has no influence.
 */
const hour = (hours: number) => Date.parse('2026-03-01T00:00:00Z') + hours * 3_600_000;

/** Creates an event from 10 to 12 o'clock, unless `given` has other times. */
const event = (given: Partial<TemporaryRewardMultiplier>): TemporaryRewardMultiplier => ({
  id: JSON.stringify(given),
  startsAt: new Date(hour(10)).toISOString(),
  endsAt: new Date(hour(12)).toISOString(),
  xpMultiplier: 1,
  cashMultiplier: 1,
  kinds: ['ordinary'],
  ...given,
});
/**
 * The display arrives at 9 o'clock, an hour before the default event starts, so a test can look at
 * the time before, during and after it.
 */
const show = (...events: TemporaryRewardMultiplier[]) => ({ events, serverTime: hour(9), receivedAt: 0 });

// The numbers after the events are the hour, then the expected multipliers for experience and
// cash. The event for hired crews shows why both are needed: it is left out for experience, which
// stays at 1, but still gives 1.5 for cash. Where nothing applies, both are 1, and the badge stays
// hidden.
test.each<[string, Partial<TemporaryRewardMultiplier>[], at: number, xp: number, cash: number]>([
  ['an event that has begun is shown', [{ xpMultiplier: 2 }], 10, 2, 1],
  ['an event that hasn’t begun yet isn’t shown', [{ xpMultiplier: 2 }], 9.99, 1, 1],
  ['an event that is over isn’t shown', [{ xpMultiplier: 2 }], 12, 1, 1],
  [
    'an event for hired crews doesn’t multiply the player’s experience',
    [{ xpMultiplier: 2, cashMultiplier: 1.5, kinds: ['ai'] }],
    11,
    1,
    1.5,
  ],
  ['an event for no kind of flight isn’t shown', [{ cashMultiplier: 2, kinds: [] }], 11, 1, 1],
  ['an event for no mission type isn’t shown', [{ cashMultiplier: 2, missionTypes: [] }], 11, 1, 1],
  ['an event that lowers the pay isn’t shown', [{ cashMultiplier: 0.5 }], 11, 1, 1],
  ['of two events, the one that multiplies more is shown', [{ cashMultiplier: 1.5 }, { cashMultiplier: 2 }], 11, 1, 2],
])('the badges show only the reward events that apply now: %s', (_, events, at, xp, cash) => {
  const badges = rewardEventBadges(show(...events.map(event)), hour(at));
  expect([badges.xp.multiplier, badges.cash.multiplier]).toEqual([xp, cash]);
});

test('a badge names only the events with the highest multiplier', () => {
  const best = event({ cashMultiplier: 2 });
  // Multipliers aren't added or multiplied with each other: 1.5 and 2 give 2, so listing the
  // weaker event would explain the number wrongly.
  expect(rewardEventBadges(show(event({ cashMultiplier: 1.5 }), best), hour(11)).cash.events).toEqual([best]);
});

test('badges change when an event begins or ends according to the server’s clock', () => {
  // The second event starts at 11, while the first is running, and both end at 12.
  const display = show(event({}), event({ startsAt: new Date(hour(11)).toISOString() }));
  // The start at 11 counts as a change even though another event is already active.
  expect([9, 10, 11, 12].map((at) => nextRewardEventBoundary(display, hour(at)))).toEqual([hour(10), hour(11), hour(12), null]);
  // A minute after arrival the server's time is 9:01. A local time before the arrival counts as no
  // time passed.
  expect([60_000, -60_000].map((local) => rewardEventNow(display, local))).toEqual([hour(9) + 60_000, hour(9)]);
});
