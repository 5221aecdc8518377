import { beforeEach, expect, test, vi } from 'vitest';
import { resetLeaderboard, switchLeaderboardMetric, useLeaderboard } from './leaderboard.ts';
import { formatRank, formatValue } from './metrics.ts';

let ask = vi.fn();
const open = { status: 200, data: { enabled: true, rankings: [{ rank: 1, value: 5 }], my_rank: { rank: 9, value: 1 } } };
const closed = { status: 200, data: { rankings: [{ rank: 1, value: 5 }] } };

beforeEach(() => {
  resetLeaderboard();
  ask = vi.fn(() => Promise.resolve(open));
  const authAPI = { getStatus: () => Promise.resolve({ loggedIn: true, google_sub: 'me' }) };
  vi.stubGlobal('window', { authAPI, leaderboardAPI: { get: ask } });
});

const boards = () => useLeaderboard.getState().boards;

test('each ranking is requested only once while the leaderboard is open', async () => {
  await switchLeaderboardMetric('assets');
  await switchLeaderboardMetric('distance');
  await switchLeaderboardMetric('assets');
  expect(ask.mock.calls).toEqual([
    ['total_assets', 'me'],
    ['total_distance', 'me'],
  ]);
  expect(boards().assets).toMatchObject({ isLocked: false, own: { rank: 9 } });
});

test('when the server locks the leaderboard, the rankings that are already loaded are hidden, too', async () => {
  await switchLeaderboardMetric('assets');
  ask.mockResolvedValue(closed);
  await switchLeaderboardMetric('time');
  expect(boards()).toEqual({ assets: { isLocked: true, rows: [] }, time: { isLocked: true, rows: [] } });
});

test.each([
  ['a refusal by the server', () => Promise.resolve({ status: 503, data: null })],
  ['a lost connection', () => Promise.reject(new Error('offline'))],
])('a ranking that couldn’t be loaded because of %s is requested again when the player returns to it', async (_, fail) => {
  await switchLeaderboardMetric('assets');
  ask.mockImplementationOnce(fail);
  await switchLeaderboardMetric('distance');
  expect(useLeaderboard.getState().hasFailed).toBe(true);
  await switchLeaderboardMetric('assets');
  expect(useLeaderboard.getState().hasFailed).toBe(false);
  await switchLeaderboardMetric('distance');
  expect(boards().distance?.isLocked).toBe(false);
});

test('a ranking that arrives after the player has chosen another ranking is ignored', async () => {
  await switchLeaderboardMetric('assets');
  ask.mockReturnValueOnce(Promise.resolve(closed));
  const late = switchLeaderboardMetric('distance');
  await switchLeaderboardMetric('assets');
  await late;
  expect(boards()).toMatchObject({ assets: { isLocked: false } });
  expect(boards().distance).toBeUndefined();
});

test.each([
  ['time', 125, '2:05'],
  ['time', 0, '0:00'],
  ['time', 60_000, '1,000:00'],
  ['assets', 1250, '$1,250'],
  ['distance', 12_345, '12,345 nm'],
  ['missions', 12, '12건'],
] as const)('in the ranking by %s, the value %d is shown as %s', (metric, value, text) =>
  expect(formatValue(metric, value)).toBe(text),
);

test('a rank is written in the player’s language', () => expect(formatRank(7)).toBe('7위'));
