/*
 * Checks which reward events count at a given moment, which multiplier each badge takes from them,
 * and when the badges have to be worked out again. The helpers build events and a display around
 * one fixed day, so the tests can state times as plain hours.
 */
import { expect, test } from 'vitest';
import type { ServerRewardEvent } from '../../rules/records/server/accountCalls.ts';
import { nextRewardEventBoundary, rewardEventBadges, rewardEventNow } from './rewardEvents.ts';

/**
 * Fractions work too: 9.99 is 36 seconds before 10 o'clock.
 */
const hour = (hours: number) => Date.parse('2026-03-01T00:00:00Z') + hours * 3_600_000;

/** From 10 to 12 o'clock, unless it says otherwise. */
const event = (given: Partial<ServerRewardEvent>): ServerRewardEvent => ({
  id: JSON.stringify(given),
  startsAt: new Date(hour(10)).toISOString(),
  endsAt: new Date(hour(12)).toISOString(),
  xpMultiplier: 1,
  cashMultiplier: 1,
  kinds: ['ordinary'],
  ...given,
});
/**
 * With `receivedAt` at 0, a local time is simply the number of milliseconds since the display
 * arrived.
 */
const show = (...events: ServerRewardEvent[]) => ({ events, serverTime: hour(9), receivedAt: 0 });

test.each<[string, Partial<ServerRewardEvent>[], at: number, xp: number, cash: number]>([
  ['begins on time', [{ xpMultiplier: 2 }], 10, 2, 1],
  ['has not begun', [{ xpMultiplier: 2 }], 9.99, 1, 1],
  ['is over', [{ xpMultiplier: 2 }], 12, 1, 1],
  ['is for hired crews: the player learns nothing', [{ xpMultiplier: 2, cashMultiplier: 1.5, kinds: ['ai'] }], 11, 1, 1.5],
  ['is for no kind of flight', [{ cashMultiplier: 2, kinds: [] }], 11, 1, 1],
  ['is for no mission type', [{ cashMultiplier: 2, missionTypes: [] }], 11, 1, 1],
  ['takes away', [{ cashMultiplier: 0.5 }], 11, 1, 1],
  ['is better than another', [{ cashMultiplier: 1.5 }, { cashMultiplier: 2 }], 11, 1, 2],
])('an event that %s', (_, events, at, xp, cash) => {
  const badges = rewardEventBadges(show(...events.map(event)), hour(at));
  expect([badges.xp.multiplier, badges.cash.multiplier]).toEqual([xp, cash]);
});

test('a badge names only the events that give its multiplier', () => {
  const best = event({ cashMultiplier: 2 });
  // Both events are running, but only those equal to the maximum of 2 are kept.
  expect(rewardEventBadges(show(event({ cashMultiplier: 1.5 }), best), hour(11)).cash.events).toEqual([best]);
});

test('badges change when an event begins or ends, by the clock of the server', () => {
  const display = show(event({}), event({ startsAt: new Date(hour(11)).toISOString() }));
  // A boundary must lie after the given time, so at 10 o'clock the next one is 11. At 12 none is
  // left, which gives null.
  expect([9, 10, 11, 12].map((at) => nextRewardEventBoundary(display, hour(at)))).toEqual([hour(10), hour(11), hour(12), null]);
  // A local clock that is set back by a minute doesn't move the server's time before 9 o'clock.
  expect([60_000, -60_000].map((local) => rewardEventNow(display, local))).toEqual([hour(9) + 60_000, hour(9)]);
});
