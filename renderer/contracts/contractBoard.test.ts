/*
 * Checks how the board of contracts follows the server: through single events, through the loaded
 * list, and through batches announced for a later time. The tests call `load` for fresh copies of
 * the store and the refresher, so no contracts pass from one test to the next. The list request is
 * a mock, which lets a test send events while a request is still unanswered. Time is faked, and
 * the tests move it forward by hand to the moment when a batch appears or the next request is due.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { exampleContract } from '../../rules/missions/testContract.ts';
import type { CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import { stubVisiblePage } from '../testSimulatedPageVisibility.ts';

const noon = Date.parse('2026-11-01T12:00:00Z');
/**
 * Has to name the same day as `noon`: `at('12:10')` is then ten minutes after the start of the
 * faked clock.
 */
const at = (time: string): string => `2026-11-01T${time}:00Z`;

/**
 * `change` is spread last, so a test can override the status too.
 */
const contract = (contract_id: string, change: Partial<CompetitiveContract> = {}): CompetitiveContract => ({
  ...exampleContract,
  status: 'AVAILABLE',
  contract_id,
  ...change,
});

/** Loads the modules again, as a new page does. */
const load = async () => {
  // Without this, the imports below would return the cached modules, and the store would still
  // hold the contracts of the previous test.
  vi.resetModules();
  const list = vi.fn<() => Promise<unknown>>();
  stubVisiblePage({ v1API: { competitiveContractsList: list } });
  // Both imports follow the same reset, so the refresher writes to the very store that the test
  // reads.
  const { useCompetitiveContractStore } = await import('./competitiveContractStore.ts');
  const { keepBoardFresh, refreshBoard, useBoardRefresh } = await import('./boardRefresh.ts');
  const store = useCompetitiveContractStore.getState();
  const answer = (contracts: readonly unknown[], pending_batches?: readonly unknown[]) => ({
    ok: true,
    data: { contracts, pending_batches },
  });
  // Spreading the state gives the tests the store's actions, such as `replaceSnapshot` and
  // `reset`. The data that comes with it is as old as this moment, so current contracts have to be
  // read through `shown` or `store.getState()`.
  return {
    ...store,
    store: useCompetitiveContractStore,
    list,
    answer,
    keepBoardFresh,
    refreshBoard,
    refresh: useBoardRefresh,
    // Adds the prefix, so `contract_claimed` is sent as `competitive_contract_claimed`. The cast
    // lets a test send a payload that is incomplete.
    tell: (type: string, payload: object) =>
      store.receiveGlobalEvent({ type: `competitive_${type}`, payload } as Parameters<typeof store.receiveGlobalEvent>[0]),
    shown: () =>
      useCompetitiveContractStore
        .getState()
        .contracts.map(({ contract_id, status }) => `${contract_id} ${status}`)
        .join(', '),
  };
};
// Sets the clock back to noon, even after a test that moved it by an hour or a year.
beforeEach(() => void vi.useFakeTimers({ now: noon }));

// A row holds its name, the event without its prefix, the payload and the expected board, which
// starts as `a` and `b`, both open. In the batch that appears at once, `x` and `y` lack required
// fields and are dropped, while `a` stays open although the batch calls it claimed. A released
// contract with incomplete data is treated like `null`, so it leaves the board.
test.each<[string, string, object, string]>([
  ['claimed', 'contract_claimed', { contract_id: 'b', claimant_company_name: 'Lark' }, 'a AVAILABLE, b CLAIMED'],
  ['given back', 'contract_released', { contract_id: 'a', contract: contract('a') }, 'a AVAILABLE, b AVAILABLE'],
  [
    'given back, and was unknown to this page',
    'contract_released',
    { contract_id: 'c', contract: contract('c') },
    'c AVAILABLE, a AVAILABLE, b AVAILABLE',
  ],
  ['given back, but no longer offered', 'contract_released', { contract_id: 'a', contract: null }, 'b AVAILABLE'],
  ['under way', 'contract_started', { contract_id: 'a' }, 'b AVAILABLE'],
  [
    'expired, and another one has begun',
    'contract_deadline_reconciled',
    {
      changes: [
        { contract_id: 'a', status: 'EXPIRED' },
        { contract_id: 'b', status: 'STARTED' },
      ],
    },
    'b AVAILABLE',
  ],
  [
    'announced to appear at once',
    'batch_created',
    {
      visible_from: at('12:00'),
      contracts: [
        contract('b'),
        contract('a', { status: 'CLAIMED' }),
        { contract_id: 'x' },
        { ...contract('y'), distance_nm: undefined },
      ],
    },
    'b AVAILABLE, a AVAILABLE',
  ],
  [
    'announced without a valid time',
    'batch_created',
    { visible_from: 'soon', contracts: [contract('c')] },
    'a AVAILABLE, b AVAILABLE',
  ],
  ['worth more, but the event doesn’t say which', 'contract_reward_boosted', {}, 'a AVAILABLE, b AVAILABLE'],
  ['given back, with incomplete data', 'contract_released', { contract_id: 'a', contract: { contract_id: 'a' } }, 'b AVAILABLE'],
])('the board of contracts is updated by the server’s events (a contract is %s)', async (_, type, payload, shown) => {
  const board = await load();
  board.replaceSnapshot([contract('a'), contract('b')]);
  board.tell(type, payload);
  expect(board.shown()).toBe(shown);
});

test('changes that arrive while the list of contracts is loading aren’t overwritten by that list', async () => {
  const board = await load();
  board.replaceSnapshot([contract('a'), contract('b'), contract('c'), contract('d')]);
  // The events are sent before the mock answers, so they fall between the request and its list.
  // The list still offers `a` and `b`, but `a` has started and stays away, and `b` stays claimed.
  // `d` is missing from the list, yet its claim came during the request, so it is kept.
  board.list.mockImplementationOnce(async () => {
    board.tell('contract_started', { contract_id: 'a' });
    board.tell('contract_claimed', { contract_id: 'b' });
    board.tell('contract_claimed', { contract_id: 'd' });
    return board.answer([contract('new'), contract('a'), contract('b'), contract('c')]);
  });
  await board.refreshBoard();
  expect(board.shown()).toBe('new AVAILABLE, b CLAIMED, c AVAILABLE, d CLAIMED');
});

test('if the page misses changes while the list of contracts is loading, the list is loaded again', async () => {
  const board = await load();
  // After the reset, the answer to the request that is already under way counts as outdated, so
  // `old` must not reach the board.
  board.list.mockImplementationOnce(async () => {
    board.reset();
    return board.answer([contract('old')]);
  });
  // Answers the second request, which the same call of `refreshBoard` makes by itself.
  board.list.mockResolvedValueOnce(board.answer([contract('a')]));
  await board.refreshBoard();
  expect(board.list).toHaveBeenCalledTimes(2);
  expect(board.shown()).toBe('a AVAILABLE');
});

test('the pay of an announced contract can rise before the contract appears on the board', async () => {
  const board = await load();
  board.list.mockResolvedValue(board.answer([], [{ visible_from: at('12:10'), contracts: [contract('a')] }]));
  const leave = board.keepBoardFresh();
  // Lets the mocked answer arrive first, so the batch is already waiting when the boost comes.
  await vi.advanceTimersByTimeAsync(0);
  board.tell('contract_reward_boosted', { boosts: [{ contract_id: 'a', current_base_reward: 9 }] });
  // It is now 12:09, one minute too early for the batch.
  await vi.advanceTimersByTimeAsync(9 * 60_000);
  expect(board.shown()).toBe('');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(board.store.getState().contracts).toMatchObject([{ contract_id: 'a', current_base_reward: 9 }]);
  leave();
});

test('announced contracts appear on time even if the computer’s clock is a year behind', async () => {
  vi.setSystemTime(noon - 365 * 86_400_000);
  const board = await load();
  Object.assign(window, { httpAPI: { get: async () => JSON.stringify({ utc_datetime: new Date(noon) }) } });
  // Has to come after `load`, so the offset is set in the copy of `utcTime.ts` that the board
  // uses. Without the offset, 12:10 would seem a year away, and the contract wouldn't appear
  // within ten minutes.
  await (await import('../time/utcTime.ts')).initUtcOffset();
  board.list.mockResolvedValue(board.answer([], [{ visible_from: at('12:10'), contracts: [contract('a')] }]));
  const leave = board.keepBoardFresh();
  await vi.advanceTimersByTimeAsync(9 * 60_000);
  expect(board.shown()).toBe('');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(board.shown()).toBe('a AVAILABLE');
  leave();
});

test('the list of contracts is requested once in each half hour, even if the request fails', async () => {
  const board = await load();
  board.list.mockResolvedValue(board.answer([contract('a')]));
  let leave = board.keepBoardFresh();
  await vi.advanceTimersByTimeAsync(29 * 60_000);
  expect(board.list).toHaveBeenCalledTimes(1);
  board.list.mockResolvedValue({ ok: false, code: 'SERVER_BUSY' });
  // The clock goes from 12:29 to 12:49. The second request is due at 12:30 and fails, and no other
  // follows in the remaining 19 minutes. The contracts loaded before stay on the board beside the
  // error.
  await vi.advanceTimersByTimeAsync(20 * 60_000);
  expect(board.list).toHaveBeenCalledTimes(2);
  expect([board.refresh.getState().error, board.shown()]).toEqual(['SERVER_BUSY', 'a AVAILABLE']);
  leave();
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(board.list).toHaveBeenCalledTimes(2);

  // This request succeeds, but neither entry can be shown: one has an airport with nothing but its
  // code, the other is null. Unlike after a failed request, the board is emptied.
  board.list.mockResolvedValue(board.answer([{ ...contract('a'), arr_airport: { icao: 'RJTT' } }, null]));
  leave = board.keepBoardFresh();
  await vi.advanceTimersByTimeAsync(0);
  expect([board.refresh.getState().error, board.shown()]).toEqual(['COMPETITIVE_CONTRACT_DISPLAY_DATA_MISSING', '']);
  leave();
});
