import { expect, test } from 'vitest';
import type { MissionCandidate } from '../records/mission.ts';
import { isOfferVisible, mergeOffers, planMissionRefresh } from './boardRefresh.ts';
import { exampleOffer, exampleOfferMade as made } from './testOffer.ts';

const offer = (arrival: string, change: Partial<MissionCandidate> = {}) =>
  exampleOffer(arrival, { departure: 'ZBAA', ...change });
const at = (time: string) => ({ now: Date.parse(`2026-11-01T${time}:00Z`) });

test('an offer shows from its appearance to its end', () => {
  const late = offer('A', { appearOffsetMin: 20, durationOffsetMin: -10 });
  const shown = ['10:19', '10:20', '13:49', '13:50'].map((time) => isOfferVisible(late, made, at(time)));
  expect(shown).toEqual([false, true, true, false]);
});

const vip = (arrival: string) => offer(arrival, { missionType: 'VIP' });

test.each([
  ['without a list it is made', null, '10:00', 'generate', []],
  ['a fresh one stays', [offer('A'), vip('B')], '10:29', 'none', ['A', 'B']],
  ['after half an hour new offers join it', [offer('A'), vip('B')], '10:30', 'merge', ['A', 'B']],
  ['what has expired goes', [vip('A'), offer('B')], '11:00', 'merge', ['B']],
  ['a second offer to one airport goes', [offer('A'), offer('A', { id: 'second' })], '10:01', 'none', ['A']],
  ['when all have expired it is made anew', [vip('A')], '11:00', 'generate', []],
  ['an empty one waits', [], '10:29', 'none', []],
  ['when the clock was put back it is made anew', [offer('A')], '08:00', 'generate', []],
  ['so is an empty one', [], '08:00', 'generate', []],
] as const)('%s', (_rule, missions, time, action, alive) => {
  const plan = planMissionRefresh(missions && { missions, generatedAt: made }, at(time));
  expect(plan.action).toBe(action);
  expect(plan.alive.map(({ id }) => id)).toEqual(alive);
  expect(plan.trimmed).toBe(alive.length < (missions?.length ?? 0));
});

test('a merge fills the free places with other airports, and keeps one event beside them', () => {
  const live = [offer('A'), offer('ZKPY', { id: 'event' }), offer('B')];
  const fresh = [offer('B', { id: 'again' }), offer('C'), offer('D'), offer('ZKPY', { id: 'event 2' })];
  expect(mergeOffers(live, fresh, 3.8).map(({ id }) => id)).toEqual(['A', 'B', 'C', 'event']);
});
