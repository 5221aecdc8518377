/** For tests: wishes that a player can have about the company, each requested in the same way as by the page. */
import { expect } from 'vitest';
import type { TesterSwitches } from '../../gameServer/testerSwitches.ts';
import { exampleCrewFlight } from '../../gameServer/testFlightRequests.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { TestProgram } from './testProgram.ts';

/** Reads what the player looks at before making a wish. */
export const readCompanyBeforeWish = async ({ v1API, readSave }: TestProgram) => {
  const { aircraft, employees, aiMissions } = await v1API.getMovementProjectionAsync();
  const [first] = aircraft;
  if (!first) throw new Error('NO_AIRCRAFT');
  const person = (type: string) => {
    const found = employees.find(({ employee_id }) => employee_id === type);
    if (!found) throw new Error(type);
    return { ...found, instance: found.server_instance_id ?? '' };
  };
  return {
    aircraft,
    employees,
    first,
    person,
    last: aircraft.at(-1) ?? first,
    session: aiMissions.find(({ status }) => status === 'ACTIVE')?.server_session_id ?? '',
    items: readSave((db) =>
      db.prepare<[], string>("SELECT item_id FROM inventory WHERE item_id NOT LIKE '%_BP_%'").pluck().all(),
    ),
  };
};
export type CompanyBeforeWish = Awaited<ReturnType<typeof readCompanyBeforeWish>>;

export interface Wish {
  readonly path: string;
  /** The type of the ledger entry that the wish causes, or null when it costs and brings nothing. */
  readonly money: string | null;
  readonly ask: (api: TestProgram['v1API'], company: CompanyBeforeWish) => Promise<V1Result>;
  /** Does what has to happen before the wish. */
  readonly before?: (api: TestProgram['v1API'], company: CompanyBeforeWish) => unknown;
}
export const defineWish = (path: string, money: string | null, ask: Wish['ask'], before?: Wish['before']): Wish => ({
  path,
  money,
  ask,
  ...(before && { before }),
});

const takeOff = async (api: TestProgram['v1API'], { first }: CompanyBeforeWish) => {
  const { id, ai_status: expectedState } = first;
  api.applyLocalAircraftIntent({ id, event: 'RETURN_TO_IDLE', expectedState, expectedCountdown: null });
  expect(await api.aiStart(id, exampleCrewFlight)).toMatchObject({ ok: true });
};

/** Returns all wishes, in an order in which the earlier ones make the later ones possible. */
export const createWishes = ({ clock }: Pick<TesterSwitches, 'clock'>): readonly Wish[] => [
  defineWish('/v1/economy/loan/borrow', 'LOAN_TAKEN', (api) => api.loanBorrow(5000)),
  defineWish('/v1/economy/loan/repay', 'LOAN_REPAID', (api) => api.loanRepay(1000)),
  defineWish('/v1/account/rename', 'COMPANY_NAME_CHANGE', (api) =>
    api.accountRename({ target: 'company_name', name: 'Loom Air' }),
  ),
  defineWish('/v1/office/upgrade', 'OFFICE_UPGRADE', (api) => api.officeUpgrade()),
  defineWish('/v1/operations/check-ride/pay', 'CHECK_RIDE_FEE', (api) => api.checkRidePay(1)),
  defineWish('/v1/shop/buy', 'ITEM_BUY', async (api) => {
    const shop = await api.shopState('RKSI');
    return api.shopBuy('RKSI', (shop.ok && shop.data.items.find(({ quantity }) => quantity > 1)?.item_id) || '');
  }),
  defineWish('/v1/inventory/sell', 'ITEM_SELL', (api, { items }) => api.inventorySell(items[0] ?? '', 1)),
  defineWish('/v1/inventory/sell-all', 'ITEM_SELL', (api, { items }) => api.inventorySellAll(items.slice(0, 2))),

  defineWish('/v1/gacha/roll', null, (api) => api.gachaRoll('DISPATCHER', 1)),
  defineWish('/v1/employees/hire-contract', 'HIRE_CONTRACT', async (api) => {
    const open = await api.employeePendingContracts();
    return api.employeeHireContract((open.ok && open.data.pending[0]?.employee.instance_id) || '');
  }),
  defineWish('/v1/operations/employee-bonus', 'EMPLOYEE_BONUS', (api, { person }) =>
    api.employeeBonus(person('PLT002').hired_id, 2),
  ),
  defineWish('/v1/employees/convert-card', null, (api, { person }) => api.employeeConvertCard(person('PLT002').instance)),
  defineWish('/v1/employees/enhance', 'EMPLOYEE_ENHANCE', (api, { person }) => api.employeeEnhance(person('PLT002').instance)),
  defineWish('/v1/employees/promote-manual', 'EMPLOYEE_PROMOTION', (api, { person }) =>
    api.employeePromoteManual(person('PLT002').instance),
  ),
  defineWish('/v1/employees/convert-all-cards', null, (api, { person }) =>
    api.employeeConvertCard(person('PLT002').instance, true),
  ),
  defineWish('/v1/employees/assign', null, (api, { person, first }) =>
    api.employeeAssign(person('PLT002').hired_id, first.id, 'COPILOT', null),
  ),
  defineWish('/v1/employees/assign-batch', null, (api, { person, first }) =>
    api.employeeAssignBatch([{ aircraftLocalId: first.id, captainHiredId: person('PLT001').hired_id, copilotHiredId: null }]),
  ),
  defineWish('/v1/employees/fire', null, (api, { person }) => api.employeeFire(person('PLT002').hired_id)),

  defineWish('/v1/maintenance/start', 'MAINTENANCE', (api, { first }) => api.maintenanceStart(first.id)),
  defineWish('/v1/maintenance/cancel', 'MAINTENANCE_REFUND', async (api) => {
    const plan = await api.maintenanceReconcilePlan();
    return api.maintenanceCancel((plan.ok && plan.sessions[0]?.session_id) || '');
  }),
  defineWish('/v1/ai-missions/cancel', null, (api, { session }) => api.aiCancel(session), takeOff),
  defineWish('/v1/ai-missions/return-hub', null, (api, { session }) => api.aiReturnHub(session, 'RKSI', 10), takeOff),
  defineWish(
    '/v1/operations/transit/arrive',
    null,
    (api, { first }) => api.transitArrive(first.id, 'RKSI', first.transit_eta),
    () => clock({ advance_sec: 43_200 }),
  ),
  defineWish('/v1/operations/relocate', 'AIRCRAFT_RELOCATION', (api, { first }) => api.aircraftRelocate(first.id, 'RKPC')),
  defineWish('/v1/aircraft/purchase', 'AIRCRAFT_PURCHASE', (api) =>
    api.aircraftPurchase('SP001', { pickupIcao: 'RKSI', registration: 'HL1000' }),
  ),
  defineWish('/v1/aircraft/sell', 'AIRCRAFT_SELL', (api, { last }) => api.aircraftSell(last.server_instance_id ?? '')),
  defineWish('/v1/aircraft/lease', 'AIRCRAFT_LEASE', async (api) =>
    api.aircraftLease('SP001', { ...(await api.reserveAircraftLease('SP001', 'RKSI', 'HL2000')), pickupIcao: 'RKSI' }),
  ),
  defineWish('/v1/aircraft/return-lease', null, (api, { last }) => api.aircraftReturnLease(last.server_instance_id ?? '')),
  defineWish('/v1/operations/craft', 'AIRCRAFT_CRAFT', (api) => api.aircraftCraft('C172', null)),
  defineWish('/v1/operations/craft/grade', null, (api, { last }) => api.aircraftCraftGrade(last.server_instance_id ?? '', 'SR')),
  defineWish('/v1/operations/travel', 'TRAVEL', (api) => api.travel('RKSI', 'RKSS', null)),
  defineWish('/v1/hubs/designate', 'HUB_TRANSFER', (api) => api.hubDesignate('RKSS')),
  defineWish('/v1/reward-mails/claim', null, async (api) => {
    const mails = await api.rewardMailList();
    return api.rewardMailClaim((mails.ok && mails.data.mails[0]?.campaign_id) || '');
  }),
  defineWish(
    '/v1/economy/settle-week',
    'SETTLEMENT',
    (api) => api.settleWeek([]),
    () => clock({ advance_sec: 8 * 86_400 }),
  ),
];
