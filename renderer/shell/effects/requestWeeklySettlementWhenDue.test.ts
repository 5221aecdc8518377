import { expect, test, vi } from 'vitest';
import type { HiredEmployeeRow } from '../../../rules/records/staff.ts';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';

const HOUR_MS = 3_600_000;
const DAY_MS = 24 * HOUR_MS;

test('the week is settled when the player enters the game, and then whenever a settlement is due, until the player leaves', async () => {
  vi.useFakeTimers({ now: Date.parse('2026-03-02T00:00:00Z') });
  const employee = castPartialObject<HiredEmployeeRow>({ hired_id: 1, loyalty: 50, server_instance_id: 'a' });
  const next = (days: number) => new Date(Date.now() + days * DAY_MS).toISOString();
  let version = 0;
  /** Whether the server's clock is a little behind, so that the week isn't due there yet. */
  let isEarly = false;
  let economy = {};
  const page = await loadPage(
    { employees: [employee as HiredEmployeeRow & { skills: string; name_jp: string }] },
    {
      settleWeek: async () => {
        if (!isEarly) economy = { balance: 0, version: ++version, next_settlement_at: next(version === 1 ? 3 : 7) };
        return { ok: true, data: { economy, settled: false, reason: 'not_due' } };
      },
      ensureCheckRide: async () => 0,
    },
  );
  const { requestWeeklySettlementWhenDue } = await import('./requestWeeklySettlementWhenDue.ts');
  const asked = () => page.takeCalls().filter(([member]) => member === 'settleWeek');

  const leave = requestWeeklySettlementWhenDue();
  await vi.advanceTimersByTimeAsync(2.9 * DAY_MS);
  expect(asked()).toEqual([['settleWeek', [{ instance_id: 'a', loyalty: 50 }]]]);
  page.useStaffStore.getState().grantLoyalty(1, 5);
  await vi.advanceTimersByTimeAsync(0.2 * DAY_MS);
  expect(asked()).toEqual([['settleWeek', [{ instance_id: 'a', loyalty: 55 }]]]);

  isEarly = true;
  await vi.advanceTimersByTimeAsync(6.9 * DAY_MS + 10_000);
  expect(asked()).toHaveLength(2);
  isEarly = false;
  await vi.advanceTimersByTimeAsync(HOUR_MS);
  expect(asked()).toHaveLength(1);
  leave();
  await vi.advanceTimersByTimeAsync(20 * DAY_MS);
  expect(asked()).toEqual([]);
  vi.useRealTimers();
});
