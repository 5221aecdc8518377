import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ServerEconomy } from '../../../rules/records/server/company.ts';
import type { HiredEmployeeRow } from '../../../rules/records/staff.ts';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';

vi.mock('../../sound/soundEffects.ts', () => ({ playSfx: () => ({ pause: () => undefined }) }));
const log = vi.spyOn(console, 'error').mockReturnValue(undefined);
beforeEach(() => void log.mockClear());
afterEach(() => vi.useRealTimers());

const settlement = {
  txn_id: 't1',
  week: '2026-W09',
  salary: 900,
  interest: 0,
  total: 1000,
  costs: { landing_fee: 10, lighting_fee: 20, parking_fee: 30, rent_fee: 40 },
};
const clerk = castPartialObject<HiredEmployeeRow>({
  hired_id: 1,
  role: 'HR',
  status: 'ASSIGNED',
  loyalty: 50,
  server_instance_id: 'a',
});

const openGame = async (reply: object = { settled: true, settlement }, balance = 500) => {
  const economy = castPartialObject<ServerEconomy>({
    balance,
    reputation: 50,
    loan_amount: 0,
    last_settled_at: '2026-03-02T00:00:00Z',
  });
  const page = await loadPage(
    { employees: [clerk as HiredEmployeeRow & { skills: string; name_jp: string }] },
    {
      settleWeek: () => Promise.resolve({ ok: true, data: { economy, ...reply }, requestId: 'r' }),
      writeProgressSync: () => ({ ok: true }),
      ensureCheckRide: () => Promise.resolve(0),
    },
  );
  const { hydrateGameProgressStorage } = await import('../../state/gameProgressStorage.ts');
  hydrateGameProgressStorage({}, 'epoch');
  return { ...page, ...(await import('./settleWeek.ts')), ...(await import('./settlementNotices.ts')) };
};

test('when the weekly costs are paid, the player gets one receipt and one mail, and the staff becomes more loyal', async () => {
  const game = await openGame();
  const loyalties = game.currentWeeklySettlementLoyalties();
  expect(loyalties).toEqual([{ instance_id: 'a', loyalty: 50 }]);
  expect(await game.doWeeklySettlement(loyalties)).toEqual({ confirmed: true, retryable: false });

  const calls = game.takeCalls();
  const fees = { landing_fee: 10, lighting_fee: 20, parking_fee: 30, rent_fee: 40 };
  expect(calls).toContainEqual(['addSettlement', expect.objectContaining({ ...fees, salary: 900, total: 1000 })]);
  const entry = { source_key: 'txn:t1', type: 'SETTLEMENT', amount: -1000, balance_after: 500 };
  expect(calls).toContainEqual(['addTransaction', expect.objectContaining(entry)]);
  expect(calls).toContainEqual(['add', expect.objectContaining({ type: 'SETTLEMENT', body: expect.stringContaining('$1,000') })]);
  expect(calls).toContainEqual(['upsertEmployee', expect.objectContaining({ hired_id: 1, loyalty: 52 })]);
  expect(calls).toContainEqual(['triggerUpload']);
  expect(game.useStaffStore.getState().employees[0]?.last_paid_date).toMatch(/^\d{4}-\d\d-\d\d$/);
  expect(game.usePlayerStore.getState().reputation).toBeGreaterThan(50);

  await game.doWeeklySettlement([]);
  expect(game.useStaffStore.getState().employees[0]?.loyalty).toBe(52);
  expect(game.readWeeklySettlementNotices().pending).toMatchObject([{ id: 't1', total: 1000, balance: 500, soundPending: true }]);
});

test('staff that isn’t paid becomes less loyal', async () => {
  const game = await openGame(undefined, -1);
  game.usePlayerStore.setState({ loanAmount: 10 });
  await game.doWeeklySettlement([]);
  expect(game.useStaffStore.getState().employees).toMatchObject([{ loyalty: 40, last_paid_date: null }]);
  expect(game.usePlayerStore.getState().reputation).toBe(45);
});

test('when the weekly settlement isn’t due yet, only the balance is updated', async () => {
  const game = await openGame({ settled: false, reason: 'not_due' });
  expect(await game.doWeeklySettlement([])).toEqual({ confirmed: true, retryable: false });
  expect(game.takeCalls().map(([member]) => member)).toEqual(['settleWeek', 'ensureCheckRide']);
  expect(game.usePlayerStore.getState().balance).toBe(500);
});

const week = (id: string, name: string) => ({
  landingFee: 0,
  lightingFee: 0,
  parkingFee: 0,
  rentFee: 0,
  salary: 5,
  interest: 0,
  total: 5,
  balance: 1,
  id,
  week: name,
  settledAt: '2026-03-02T00:00:00Z',
});

test('each settled week has only one receipt, which is kept until the player confirms it', async () => {
  const { addWeeklySettlementNotice: add, acknowledgeWeeklySettlementNotice: confirm, ...notices } = await openGame();
  const { readWeeklySettlementNotices: read, consumeWeeklySettlementSound: ring } = notices;
  expect([week('a', 'W1'), week('a', 'W2'), week('b', 'W1'), week('b', 'W2')].map((one) => add(one, 'epoch'))).toEqual([
    true,
    false,
    false,
    true,
  ]);
  expect([ring('b', 'epoch'), ring('b', 'epoch'), ring('a', 'older')]).toEqual([true, false, false]);
  for (const [id, epoch] of [
    ['b', 'epoch'],
    ['a', 'older'],
  ] as const)
    confirm(id, epoch);
  expect(read().pending).toHaveLength(2);
  confirm('a', 'epoch');
  confirm('b', 'epoch');
  expect(read()).toEqual({ acknowledgedWeek: 'W2', pending: [] });
  expect([add(week('c', 'W2'), 'epoch'), add(week('c', 'W3'), 'older')]).toEqual([false, false]);
  expect(() => add({ ...week('d', 'W3'), balance: Number.NaN }, 'epoch')).toThrow('INVALID_WEEKLY_SETTLEMENT_NOTICE');
});
