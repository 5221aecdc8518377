/** Tests the page with the whole program and the local game server, while the server's answers get lost. */
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { employ } from '../../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../../gameServer/testGameServer.ts';
import { startTestProgram } from '../../../main/sync/testProgram.ts';
import type { ServerCallName } from '../../../rules/records/server/calls.ts';
import { stubVisiblePage } from '../../testSimulatedPageVisibility.ts';

vi.mock('../../sound/soundEffects.ts', () => ({ playSfx: () => ({ pause: () => undefined }) }));

const gameServer = await startTestGameServer();
const game = await startTestProgram({ ...gameServer, haste: 30 });
stubVisiblePage(game);
vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => undefined, removeItem: () => undefined });
afterAll(game.end);

await game.foundCompany('buyer');
const items = [{ item_id: 'ITM_REG_KR', quantity: 2 }];
gameServer.switches.grant({ google_sub: 'buyer', economy: { balance: 3e6, level: 30, reputation: 90 }, items });
await game.v1API.authoritySync();

const { usePlayerStore } = await import('../../state/playerStore.ts');
const { useWishOutcomes, forgetWishOutcomes } = await import('../../state/wishOutcomes.ts');
const { useMarket } = await import('../../market/marketStore.ts');
const { useShop, enterShop } = await import('../../market/shop/shopStore.ts');
const { followMainProcess } = await import('./storeUpdatesFromMainProcess.ts');
const { keepCompanySynced, updateCompanyFromServer } = await import('../../company/useCompanySync.ts');
const { followLateAnswers } = await import('./lateAnswers.ts');
const ends = [followMainProcess(), keepCompanySynced(), followLateAnswers()];
afterAll(() => {
  for (const end of ends) end();
});
await updateCompanyFromServer();
beforeEach(forgetWishOutcomes);

const findOffer = async () => {
  enterShop();
  const offers = await vi.waitUntil(() => useShop.getState().offers);
  const offer = offers.find(({ quantity }) => quantity > 1);
  if (!offer) throw new Error('NOTHING_TO_BUY');
  return offer;
};
const fleet = () => usePlayerStore.getState().aircraft;

const trainer = await game.aircraftAPI.getById('SP001');
const hub = await game.airportsAPI.getByIcao('RKSI');
if (!trainer || !hub) throw new Error('NO_REFERENCE_DATA');
const seller = { ...hub, name: '', distNm: 0 };
const attempt = {};
useMarket.setState({ hub });

interface Wish {
  readonly path: ServerCallName extends `${string} ${infer Path}` ? Path : never;
  readonly ask: () => Promise<unknown>;
  /** The row that the wish leaves in the ledger. */
  readonly row: readonly [type: string, amount: unknown, description: unknown];
}

const wishes: Readonly<Record<string, Wish>> = {
  'a loan': {
    path: '/v1/economy/loan/borrow',
    ask: async () => (await import('../../company/loans/loans.ts')).handleLoan(1000),
    row: ['LOAN_TAKEN', 1000, '$1,000'],
  },
  'an item': {
    path: '/v1/shop/buy',
    ask: async () => (await import('../../market/shop/buyItem.ts')).buyItem(await findOffer()),
    row: ['ITEM_BUY', expect.any(Number), expect.not.stringMatching(/^ITM|^$/)],
  },
  'two of three items': {
    path: '/v1/inventory/sell',
    ask: async () => {
      const { findItem, sellItem } = await import('../../market/items/sellItems.ts');
      const item = await findItem('ITM_REG_KR');
      return item && sellItem(item, 2);
    },
    row: ['ITEM_SELL', expect.any(Number), expect.stringMatching(/[^_]+ ×2$/)],
  },
  'an aircraft': {
    path: '/v1/aircraft/purchase',
    ask: async () => {
      const { buyNewAircraft } = await import('../../market/new/buyOrLease.ts');
      return buyNewAircraft({ aircraft: trainer, seller, attempt }, null);
    },
    row: ['AIRCRAFT_PURCHASE', -trainer.price_new, expect.stringContaining(trainer.display_name)],
  },
  'a sold aircraft': {
    path: '/v1/aircraft/sell',
    ask: async () => {
      const { sellAircraft } = await import('../../market/own/aircraftSalesAndLeases.ts');
      const [sold] = fleet();
      return sold && sellAircraft(sold);
    },
    row: ['AIRCRAFT_SELL', expect.any(Number), expect.stringMatching(/^\w+.*HL/)],
  },
  'a journey': {
    path: '/v1/operations/travel',
    ask: async () => {
      const { showAirport } = await import('../../map/mapPopups.ts');
      showAirport('RKPC', { x: 1, y: 1 } as never);
      return (await import('../../map/travel/playerTravel.ts')).handleMove(null);
    },
    row: ['TRAVEL', expect.any(Number), 'RKPC'],
  },
  'a larger office': {
    path: '/v1/office/upgrade',
    ask: async () => (await import('../../company/office/officeUpgrade.ts')).handleUpgradeOffice(),
    row: ['OFFICE_UPGRADE', -500_000, '1 → 2'],
  },
};

test.each(Object.entries(wishes))(
  "if the server's answer to a wish gets lost, the wish is still booked only once: %s",
  async (wish, { path, ask, row }) => {
    const rows = async () =>
      (await game.flightLogAPI.getTransactions(50)).flatMap(({ type, amount, description }) =>
        type === row[0] ? [[type, amount, description]] : [],
      );
    gameServer.switches.drop({ path, count: 1000 });
    await ask();
    expect(useWishOutcomes.getState()).toEqual({ isAnswerMissing: true, news: [] });
    // An impatient player clicks again.
    await ask();
    gameServer.switches.calm({});
    await updateCompanyFromServer();
    await vi.waitFor(() => expect(useWishOutcomes.getState().news).toHaveLength(1));
    // The player clicks once more, just before the dialog closes.
    if (wish === 'an aircraft') await ask();
    expect(await rows()).toEqual([row]);
    const { saved, onServer } = await game.compare('buyer');
    expect(saved).toEqual(onServer);
    expect(usePlayerStore.getState().balance).toBe(
      game.readSave((db) => db.prepare('SELECT balance FROM user_status').pluck().get()),
    );
    expect(await game.v1API.pendingRequests()).toEqual([]);
  },
);

test("when the server confirms an employee's dismissal late, the message to the player still names the employee", async () => {
  gameServer.change('buyer', (turn) => void employ(turn, 'MEC001'));
  await updateCompanyFromServer();
  const { useStaffStore } = await import('../../state/staffStore.ts');
  const { fireEmployee } = await import('../../staff/serverRequestsAboutStaff.ts');
  const mechanic = useStaffStore.getState().employees.find(({ employee_id }) => employee_id === 'MEC001');
  await gameServer.loseAnswers('/v1/employees/fire', () => fireEmployee(mechanic?.hired_id ?? 0));
  await updateCompanyFromServer();
  await vi.waitFor(() => expect(useWishOutcomes.getState().news).toEqual([expect.stringContaining(` · ${mechanic?.name_kr}\n`)]));
});

const refusals: Readonly<Record<string, Pick<Wish, 'path' | 'ask'>>> = {
  'a loan': {
    path: '/v1/economy/loan/borrow',
    ask: async () => (await import('../../company/loans/loans.ts')).handleLoan(2000),
  },
  'a ferry': {
    path: '/v1/operations/relocate',
    ask: async () => {
      const { startFerry } = await import('../../hangar/fleetMoves.ts');
      const parked = fleet().find(({ transit_to_icao }) => !transit_to_icao);
      return parked && startFerry(parked, 'RKPU');
    },
  },
};

test.each(Object.entries(refusals))(
  'a wish costs nothing if the server refuses it at the second attempt: %s',
  async (_, wish) => {
    const { path, ask } = wish;
    const { balance } = usePlayerStore.getState();
    gameServer.switches.refuse({ path, status: 503, code: 'UNAVAILABLE', retryable: true });
    gameServer.switches.refuse({ path, status: 409, code: 'CONFLICT', inner_code: 'SOME_RULE', retryable: false });
    await ask();
    expect(useWishOutcomes.getState().news).toEqual([]);
    await updateCompanyFromServer();
    await vi.waitFor(() => expect(useWishOutcomes.getState().news).toEqual([expect.stringContaining('SOME_RULE')]));
    expect(usePlayerStore.getState().balance).toBe(balance);
    expect(await game.v1API.pendingRequests()).toEqual([]);
  },
);
