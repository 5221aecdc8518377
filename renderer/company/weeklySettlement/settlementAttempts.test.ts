import { afterEach, expect, test, vi } from 'vitest';
import {
  attemptWeeklySettlement,
  cancelWeeklySettlementRetry,
  createWeeklySettlementAttemptState,
} from './settlementAttempts.ts';

vi.useFakeTimers();
afterEach(() => vi.clearAllTimers());

const failed = { confirmed: false, retryable: true };
const done = { confirmed: true, retryable: false };

test('a weekly settlement without an answer is requested again after longer and longer delays', async () => {
  const state = createWeeklySettlementAttemptState();
  const times: number[] = [];
  const settle = vi.fn(async () => {
    times.push(Date.now());
    if (times.length === 2) throw new Error('the bridge is gone');
    return times.length < 7 ? failed : done;
  });
  const start = Date.now();
  expect(await attemptWeeklySettlement(state, settle)).toBe(false);
  await vi.runAllTimersAsync();
  expect(times.map((time) => (time - start) / 1000)).toEqual([0, 1, 4, 14, 44, 74, 104]);
  expect(state).toMatchObject({ checked: true, retryAttempt: 0, retryTimer: null });
  expect(await attemptWeeklySettlement(state, settle)).toBe(false);
  expect(settle).toHaveBeenCalledTimes(7);
});

test('no second request for the weekly settlement is sent while the first is under way, or after the server has refused', async () => {
  const state = createWeeklySettlementAttemptState();
  const settle = vi.fn(async () => failed);
  await Promise.all([attemptWeeklySettlement(state, settle), attemptWeeklySettlement(state, settle)]);
  expect(settle).toHaveBeenCalledOnce();
  cancelWeeklySettlementRetry(state);
  await vi.runAllTimersAsync();
  await attemptWeeklySettlement(state, async () => ({ confirmed: false, retryable: false }));
  expect(vi.getTimerCount()).toBe(0);
  expect(settle).toHaveBeenCalledOnce();
});
