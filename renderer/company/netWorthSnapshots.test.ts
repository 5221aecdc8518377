import { afterEach, expect, test, vi } from 'vitest';
import type { UserStatusRow } from '../../rules/records/player.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

afterEach(() => vi.useRealTimers());

const career = { total_flights: 3, total_flight_time: 125, total_distance_nm: 900 };

const openPage = async (answers: Record<string, () => unknown> = {}) => {
  const user = castPartialObject<UserStatusRow>({ balance: 1000, loan_amount: 5000, ...career });
  const signedIn = () => Promise.resolve({ loggedIn: true, google_sub: 'me' });
  const page = await loadPage({ user }, { getStatus: signedIn, getAll: () => Promise.resolve([]), ...answers });
  page.takeCalls();
  return { ...page, ...(await import('./netWorthSnapshots.ts')) };
};

test('the leaderboard receives the player’s total distance, flight time and missions, and the company’s assets minus its debts', async () => {
  const page = await openPage();
  await page.submitCurrentLeaderboardSnapshot();
  const global_records = [
    { category: 'total_assets', value: -4000 },
    { category: 'total_distance', value: 900 },
    { category: 'total_flight_time', value: 125 },
    { category: 'total_missions_completed', value: 3 },
  ];
  expect(page.takeCalls()).toContainEqual(['submit', { google_sub: 'me', global_records }]);
});

test('nothing is sent to the leaderboard while nobody is signed in', async () => {
  const page = await openPage({ getStatus: () => Promise.resolve({ loggedIn: false, google_sub: 'me' }) });
  await page.submitCurrentLeaderboardSnapshot();
  expect(page.takeCalls()).toEqual([['getStatus']]);
});

test('the company’s worth is stored under today’s date in UTC', async () => {
  vi.useFakeTimers({ now: Date.parse('2026-03-01T23:30:00-02:00'), toFake: ['Date'] });
  const page = await openPage();
  await page.recordCurrentNetWorthSnapshot();
  expect(page.takeCalls()).toContainEqual(['upsertNetWorth', { date: '2026-03-02', net_worth: -4000 }]);
});

test('if the company’s worth can’t be stored or sent, the error is only logged', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue(undefined);
  const page = await openPage({ getAll: () => Promise.reject(new Error('closed')) });
  await Promise.all([page.submitCurrentLeaderboardSnapshot(), page.recordCurrentNetWorthSnapshot()]);
  expect(log.mock.calls.map(([tag]) => tag).sort()).toEqual(['[recordNetWorthSnapshot]', '[submitLeaderboardSnapshot]']);
});
