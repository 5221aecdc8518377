import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { compactAmount, countFleet, sumEarnings, sumTodaysFlights } from './dashboardFigures.ts';

beforeEach(() => vi.stubEnv('TZ', 'Asia/Seoul'));
afterEach(() => vi.unstubAllEnvs());

/** A Tuesday in Seoul. The week began there on Monday at midnight, which is Sunday at 15:00 in UTC. */
const now = new Date('2026-03-03T09:00:00+09:00');

test.each([
  // A time without a time zone is in UTC. 23:30 in UTC is 8:30 on the next morning in Seoul.
  ['2026-03-02 23:30:00', 'today'],
  ['2026-03-02T14:59:59.000Z', 'week'],
  ['2026-03-02T23:59:00+09:00', 'week'],
  ['2026-03-03T00:01:00+0900', 'today'],
  ['2026-03-03', 'today'],
  ['2026-03-01 15:00:00', 'week'],
  ['2026-03-01 14:59:59', 'earlier'],
  ['soon', 'earlier'],
  ['', 'earlier'],
])('pay that was booked at "%s" counts for this period: %s', (created_at, when) => {
  const { today, week } = sumEarnings([{ type: 'MISSION_REWARD', amount: 5, created_at }], now);
  expect({ today, week }).toEqual({ today: when === 'today' ? 5 : 0, week: when === 'earlier' ? 0 : 5 });
});

test('on a Sunday, pay from the Monday before still counts for this week', () => {
  const row = { type: 'AI_MISSION_REWARD', amount: -5, created_at: '2026-03-02 00:00:00' };
  expect(sumEarnings([row], new Date('2026-03-08T23:00:00+09:00')).week).toBe(-5);
});

test('only pay for flights counts as earnings', () => {
  const created_at = '2026-03-03 00:00:00';
  const paid = ['MISSION_REWARD', 'AI_MISSION_REWARD', 'SETTLEMENT'].map((type) => ({ type, amount: 10, created_at }));
  expect(sumEarnings(paid, now)).toEqual({ today: 20, week: 20 });
  const flown = { created_at, distance_nm: 120.4, flight_time_min: 50 };
  const operations = sumTodaysFlights([flown, flown, { ...flown, created_at: '2026-03-01' }], now);
  expect(operations).toEqual({ flights: 2, distNm: 240.8, timeMin: 100 });
});

test.each([
  [0, '0'],
  [999, '999'],
  [1000, '1K'],
  [1234, '1.23K'],
  [-1500, '-1.5K'],
  [999_994, '999.99K'],
  [999_999, '1M'],
  [2_500_000_000_000, '2,500B'],
])('the amount %d is written as %s', (amount, text) => {
  expect(compactAmount(amount)).toBe(text);
});

test('each aircraft counts as flying, ready or in maintenance, unless it is grounded', () => {
  const states = ['IDLE', 'AWAITING_APPROVAL', 'TRANSIT', 'MAINTENANCE', 'GROUNDED', 'IDLE'] as const;
  const fleet = states.map((ai_status, id) => ({ id, ai_status }));
  const mission = { selectedAircraftId: 0 };
  expect(countFleet(fleet, mission, 'IDLE')).toEqual({ flying: 1, standby: 3, maint: 1 });
  expect(countFleet(fleet, mission, 'AT_DEPARTURE')).toEqual({ flying: 2, standby: 2, maint: 1 });
});
