/*
 * Checks the life of a board's list: when single offers show, when the list is trimmed, extended
 * or made anew, and how new offers are merged in. Every case uses a fixed creation time and passes
 * its own clock, so nothing depends on the real time.
 */
import { expect, test } from 'vitest';
import type { MissionCandidate } from '../records/mission.ts';
import { isOfferVisible, mergeOffers, planMissionRefresh } from './boardRefresh.ts';
import { exampleOffer, exampleOfferCreatedAt as made } from './testOffer.ts';

const offer = (arrival: string, change: Partial<MissionCandidate> = {}) =>
  exampleOffer(arrival, { departure: 'ZBAA', ...change });
const at = (time: string) => ({ now: Date.parse(`2026-11-01T${time}:00Z`) });

test('an offer becomes visible after its delay, and disappears when it expires', () => {
  // The offer shows from minute 20 after its creation and is gone at minute 230. The start is
  // inclusive and the end exclusive.
  const late = offer('A', { appearOffsetMin: 20, durationOffsetMin: -10 });
  const shown = ['10:19', '10:20', '13:49', '13:50'].map((time) => isOfferVisible(late, made, at(time)));
  expect(shown).toEqual([false, true, true, false]);
});

const vip = (arrival: string) => offer(arrival, { missionType: 'VIP' });

// An expired list is made anew even when a merge is due as well. The list that was empty from the
// start has lost nothing, so it waits. A list dated more than a minute ahead of the clock loses
// all its offers.
test.each([
  ['a missing list is made', null, '10:00', 'generate', []],
  ['a fresh list stays', [offer('A'), vip('B')], '10:29', 'none', ['A', 'B']],
  ['after half an hour, new offers join the list', [offer('A'), vip('B')], '10:30', 'merge', ['A', 'B']],
  ['an expired offer is removed', [vip('A'), offer('B')], '11:00', 'merge', ['B']],
  ['a second offer to the same airport is removed', [offer('A'), offer('A', { id: 'second' })], '10:01', 'none', ['A']],
  ['a list is made again when all its offers have expired', [vip('A')], '11:00', 'generate', []],
  ['an empty list gets no offers for half an hour', [], '10:29', 'none', []],
  ['a list is made again when the clock was put back', [offer('A')], '08:00', 'generate', []],
  ['an empty list is made again, too, when the clock was put back', [], '08:00', 'generate', []],
] as const)(
  'the age of a list of offers and the number of offers left decide how the list is refreshed: %s',
  (_rule, missions, time, action, alive) => {
    const plan = planMissionRefresh(missions && { missions, generatedAt: made }, at(time));
    expect(plan.action).toBe(action);
    expect(plan.alive.map(({ id }) => id)).toEqual(alive);
    expect(plan.trimmed).toBe(alive.length < (missions?.length ?? 0));
  },
);

test('new offers fill only the free slots of a list, and the offer for a special event needs no slot', () => {
  const live = [offer('A'), offer('ZKPY', { id: 'event' }), offer('B')];
  const fresh = [offer('B', { id: 'again' }), offer('C'), offer('D'), offer('ZKPY', { id: 'event 2' })];
  // 3.8 slots are rounded down to 3. A and B keep theirs, C takes the last, and D is dropped. The
  // event offer moves to the end, and the second one is skipped because its airport is already
  // served.
  expect(mergeOffers(live, fresh, 3.8).map(({ id }) => id)).toEqual(['A', 'B', 'C', 'event']);
});
