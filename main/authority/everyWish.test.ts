import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import type { V1Result } from '../../rules/records/server/result.ts';
import { addItems } from '../../sandbox/inventory.ts';
import { createTestCompany, employ, seatCaptain } from '../../sandbox/testCompany.ts';
import { exampleCandidate } from '../../sandbox/testFlight.ts';
import { startTestSandbox } from '../../sandbox/testSandbox.ts';
import { changeOf } from '../server/changes.ts';
import { startTestProgram, type TestProgram } from './testProgram.ts';

const sandbox = await startTestSandbox();
const { switches } = sandbox;
afterEach(() => {
  switches.calm({});
  switches.clock({ reset: true });
});
const pass = (days: number) => switches.clock({ advance_sec: days * 86_400 });

/** What the player looks at when he makes up his mind. */
const look = async ({ v1API, readSave }: TestProgram) => {
  const { aircraft, employees, aiMissions } = await v1API.getMovementProjectionAsync();
  const [first] = aircraft;
  if (!first) throw new Error('NO_AIRCRAFT');
  const person = (type: string) => {
    const found = employees.find(({ employee_id }) => employee_id === type);
    if (!found) throw new Error(type);
    return { ...found, instance: found.server_instance_id ?? '' };
  };
  return {
    first,
    last: aircraft.at(-1) ?? first,
    person,
    session: aiMissions.find(({ status }) => status === 'ACTIVE')?.server_session_id ?? '',
    items: readSave((db) =>
      db.prepare<[], string>("SELECT item_id FROM inventory WHERE item_id NOT LIKE '%_BP_%'").pluck().all(),
    ),
  };
};
type View = Awaited<ReturnType<typeof look>>;

interface Wish {
  readonly path: string;
  /** The type of its line in the ledger. */
  readonly money: string | null;
  readonly ask: (api: TestProgram['v1API'], view: View) => Promise<V1Result>;
  /** What has to happen before it. */
  readonly before?: (api: TestProgram['v1API'], view: View) => unknown;
}
const wish = (path: string, money: string | null, ask: Wish['ask'], before?: Wish['before']): Wish => ({
  path,
  money,
  ask,
  ...(before && { before }),
});

const takeOff = async (api: TestProgram['v1API'], { first }: View) => {
  const { id, ai_status: expectedState } = first;
  api.applyLocalAircraftIntent({ id, event: 'RETURN_TO_IDLE', expectedState, expectedCountdown: null });
  expect(await api.aiStart(id, exampleCandidate)).toMatchObject({ ok: true });
};

/** In an order in which one leads to the other. */
const wishes: readonly Wish[] = [
  wish('/v1/economy/loan/borrow', 'LOAN_TAKEN', (api) => api.loanBorrow(5000)),
  wish('/v1/economy/loan/repay', 'LOAN_REPAID', (api) => api.loanRepay(1000)),
  wish('/v1/account/rename', 'COMPANY_NAME_CHANGE', (api) => api.accountRename({ target: 'company_name', name: 'Loom Air' })),
  wish('/v1/office/upgrade', 'OFFICE_UPGRADE', (api) => api.officeUpgrade()),
  wish('/v1/operations/check-ride/pay', 'CHECK_RIDE_FEE', (api) => api.checkRidePay(1)),
  wish('/v1/shop/buy', 'ITEM_BUY', async (api) => {
    const shop = await api.shopState('RKSI');
    return api.shopBuy('RKSI', (shop.ok && shop.data.items.find(({ quantity }) => quantity > 1)?.item_id) || '');
  }),
  wish('/v1/inventory/sell', 'ITEM_SELL', (api, { items }) => api.inventorySell(items[0] ?? '', 1)),
  wish('/v1/inventory/sell-all', 'ITEM_SELL', (api, { items }) => api.inventorySellAll(items.slice(0, 2))),

  wish('/v1/gacha/roll', null, (api) => api.gachaRoll('DISPATCHER', 1)),
  wish('/v1/employees/hire-contract', 'HIRE_CONTRACT', async (api) => {
    const open = await api.employeePendingContracts();
    return api.employeeHireContract((open.ok && open.data.pending[0]?.employee.instance_id) || '');
  }),
  wish('/v1/operations/employee-bonus', 'EMPLOYEE_BONUS', (api, { person }) => api.employeeBonus(person('PLT002').hired_id, 2)),
  wish('/v1/employees/convert-card', null, (api, { person }) => api.employeeConvertCard(person('PLT002').instance)),
  wish('/v1/employees/enhance', 'EMPLOYEE_ENHANCE', (api, { person }) => api.employeeEnhance(person('PLT002').instance)),
  wish('/v1/employees/promote-manual', 'EMPLOYEE_PROMOTION', (api, { person }) =>
    api.employeePromoteManual(person('PLT002').instance),
  ),
  wish('/v1/employees/convert-all-cards', null, (api, { person }) => api.employeeConvertCard(person('PLT002').instance, true)),
  wish('/v1/employees/assign', null, (api, { person, first }) =>
    api.employeeAssign(person('PLT002').hired_id, first.id, 'COPILOT', null),
  ),
  wish('/v1/employees/assign-batch', null, (api, { person, first }) =>
    api.employeeAssignBatch([{ aircraftLocalId: first.id, captainHiredId: person('PLT001').hired_id, copilotHiredId: null }]),
  ),
  wish('/v1/employees/fire', null, (api, { person }) => api.employeeFire(person('PLT002').hired_id)),

  wish('/v1/maintenance/start', 'MAINTENANCE', (api, { first }) => api.maintenanceStart(first.id)),
  wish('/v1/maintenance/cancel', 'MAINTENANCE_REFUND', async (api) => {
    const plan = await api.maintenanceReconcilePlan();
    return api.maintenanceCancel((plan.ok && plan.sessions[0]?.session_id) || '');
  }),
  wish('/v1/ai-missions/cancel', null, (api, { session }) => api.aiCancel(session), takeOff),
  wish('/v1/ai-missions/return-hub', null, (api, { session }) => api.aiReturnHub(session, 'RKSI', 10), takeOff),
  wish(
    '/v1/operations/transit/arrive',
    null,
    (api, { first }) => api.transitArrive(first.id, 'RKSI', first.transit_eta),
    () => pass(0.5),
  ),
  wish('/v1/operations/relocate', 'AIRCRAFT_RELOCATION', (api, { first }) => api.aircraftRelocate(first.id, 'RKPC')),
  wish('/v1/aircraft/purchase', 'AIRCRAFT_PURCHASE', (api) =>
    api.aircraftPurchase('SP001', { pickupIcao: 'RKSI', registration: 'HL1000' }),
  ),
  wish('/v1/aircraft/sell', 'AIRCRAFT_SELL', (api, { last }) => api.aircraftSell(last.server_instance_id ?? '')),
  wish('/v1/aircraft/lease', 'AIRCRAFT_LEASE', async (api) =>
    api.aircraftLease('SP001', { ...(await api.reserveAircraftLease('SP001', 'RKSI', 'HL2000')), pickupIcao: 'RKSI' }),
  ),
  wish('/v1/aircraft/return-lease', null, (api, { last }) => api.aircraftReturnLease(last.server_instance_id ?? '')),
  wish('/v1/operations/craft', 'AIRCRAFT_CRAFT', (api) => api.aircraftCraft('C172', null)),
  wish('/v1/operations/craft/grade', null, (api, { last }) => api.aircraftCraftGrade(last.server_instance_id ?? '', 'SR')),
  wish('/v1/operations/travel', 'TRAVEL', (api) => api.travel('RKSI', 'RKSS', null)),
  wish('/v1/hubs/designate', 'HUB_TRANSFER', (api) => api.hubDesignate('RKSS')),
  wish('/v1/reward-mails/claim', null, async (api) => {
    const mails = await api.rewardMailList();
    return api.rewardMailClaim((mails.ok && mails.data.mails[0]?.campaign_id) || '');
  }),
  wish(
    '/v1/economy/settle-week',
    'SETTLEMENT',
    (api) => api.settleWeek([]),
    () => pass(8),
  ),
];

interface Fate {
  readonly name: string;
  readonly befall: (path: string) => void;
  readonly isRefused?: boolean;
}
const fates: readonly Fate[] = [
  { name: 'is answered', befall: () => undefined },
  { name: 'loses its answer', befall: (path) => switches.drop({ path }) },
  { name: 'loses its answers', befall: (path) => switches.drop({ path, count: 2 }) },
  { name: 'is refused for the moment', befall: (path) => switches.refuse({ path, status: 503, code: 'BUSY', retryable: true }) },
  { name: 'is refused for good', befall: (path) => switches.refuse({ path, inner_code: 'NOT_TODAY' }), isRefused: true },
];

/** On a busy computer an answer may take too long for this hasty program. */
const bringInLine = ({ v1API }: TestProgram) =>
  vi.waitFor(async () => expect(await v1API.authoritySync()).toMatchObject({ phase: 'READY' }));

const found = async () => {
  const company = await createTestCompany(sandbox, (turn) => {
    turn.book(9_000_000, 'GRANT');
    Object.assign(turn.game.economy, { level: 20, reputation: 60, special_currency: 50 });
    Object.assign(turn.game.company, { training_manual: 100 });
    seatCaptain(turn);
    employ(turn, 'MEC001', { status: 'ASSIGNED', assigned_icao: 'RKSI' });
    for (const one of turn.game.aircraft) one.hobbs_hours = 10;
    employ(turn, 'PLT002', { current_rating: 'Single', dup_cards: 30 });
    addItems(turn, ['ITM_FUEL_A', 'ITM_XP_BOOST_A', ...['ENGINE', 'PROP', 'BODY', 'GEAR'].map((part) => `ITM_BP_C172_${part}`)]);
  });
  switches.mail({ special_amount: 7 });
  const world = { ...sandbox, haste: 30 };
  const game = await startTestProgram(world);
  onTestFinished(game.end);
  await game.enter(company.googleSub);
  await bringInLine(game);
  return { ...company, game, world };
};

const expectSameCompany = async (game: TestProgram, googleSub: string, about?: string) => {
  // The page does that after each settlement.
  await game.v1API.sync();
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved, about).toEqual(onServer);
};

test.each(fates)('whatever the player wants, and $name: it is done once, and booked once', async ({ befall, isRefused }) => {
  const { game, googleSub } = await found();
  const late = new Set<string>();
  game.v1API.onLateAnswer(({ call }) => late.add(call));
  let lines = 0;
  for (const { path, money, ask, before } of wishes) {
    await before?.(game.v1API, await look(game));
    befall(path);
    let result = await ask(game.v1API, await look(game));
    if (isRefused) {
      expect(result, path).toMatchObject({ ok: false, retryable: false });
      result = await ask(game.v1API, await look(game));
    }
    if (!result.ok) expect(result, path).toMatchObject({ retryable: true });
    await vi.waitFor(async () => expect(await game.v1API.pendingRequests(), path).toEqual([]));
    const isTold = result.ok || changeOf(path)?.asksAgain !== 'late' || late.has(`POST ${path}`);
    expect(isTold, `${path} told`).toBe(true);
    await expectSameCompany(game, googleSub, path);
    const ledger = await game.flightLogAPI.getTransactions(100);
    expect(
      ledger.slice(0, ledger.length - lines).map(({ type }) => type),
      path,
    ).toEqual(money ? [money] : []);
    lines = ledger.length;
  }
  const mails = await game.emailsAPI.getAll();
  expect(mails.filter(({ type }) => type === 'AIRCRAFT_ACQUIRED')).toHaveLength(2);
});

test('what had no answer when the program was closed is had after the next start, and booked by its name', async () => {
  const { game, googleSub, world } = await found();
  for (const { path, ask, before } of wishes) {
    await before?.(game.v1API, await look(game));
    switches.drop({ path, count: 1000 });
    expect(await ask(game.v1API, await look(game)), path).toMatchObject({ ok: false, retryable: true });
    // Only so does he see what he has got.
    await bringInLine(game);
  }
  await game.close();
  switches.calm({});

  const next = await startTestProgram(world, game.machine);
  onTestFinished(next.close);
  await bringInLine(next);
  await vi.waitFor(async () => expect(await next.v1API.pendingRequests()).toEqual([]));
  await expectSameCompany(next, googleSub);
  const ledger = await next.flightLogAPI.getTransactions(100);
  expect(ledger.map(({ type }) => type).sort()).toEqual(wishes.flatMap(({ money }) => money ?? []).sort());
  const sold = ledger.find(({ type }) => type === 'AIRCRAFT_SELL');
  expect(sold?.description).toContain('HL1000');
});
