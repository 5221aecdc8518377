import type { Database } from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SaveStore } from '../saveStore.ts';
import { createTemporarySave, type TemporarySave } from '../temporarySave.ts';
import { displayCashHistory, resolveCashEmployeeDescription, resolveLeaseAircraftDescription } from './cashDescriptions.ts';
import { planCashHistory } from './planCashHistory.ts';
import { recordCashHistory } from './recordCashHistory.ts';

const economy = { balance: 2000 };
const aircraftId = '0b0e7a52-9c1c-4f0e-8a53-6a0f1f1d2c01';
const employeeId = '0b0e7a52-9c1c-4f0e-8a53-6a0f1f1d2c02';

test.each([
  ['/v1/economy/loan/borrow', { loan: { amount: 500 } }, 'LOAN_TAKEN', 500, ''],
  ['/v1/economy/loan/repay', { loan: { amount: 500 } }, 'LOAN_REPAID', -500, ''],
  ['/v1/hubs/designate', { transfer: { amount: 300, is_refund: false, icao: 'RKSS' } }, 'HUB_TRANSFER', -300, 'RKSS'],
  ['/v1/hubs/designate', { transfer: { amount: 300, is_refund: true, icao: 'RKSS' } }, 'HUB_TRANSFER', 300, 'RKSS'],
  ['/v1/office/upgrade', { upgrade: { cost: 9, from_level: 1, to_level: 2 } }, 'OFFICE_UPGRADE', -9, '1 → 2'],
  ['/v1/operations/check-ride/pay', { check_ride: { fee: 9, rating_index: 2 } }, 'CHECK_RIDE_FEE', -9, 'Jet'],
  ['/v1/operations/travel', { travel: { cost: 9, to_icao: 'RKPC', with_aircraft: 1 } }, 'TRAVEL_FUEL', -9, 'RKPC'],
  [
    '/v1/operations/relocate',
    { relocation: { cost: 9, to_icao: 'RKPC' }, aircraft: { location_icao: 'RKSS' } },
    'AIRCRAFT_RELOCATION',
    -9,
    'RKSS → RKPC',
  ],
  [
    '/v1/aircraft/lease',
    { lease: { weekly_fee: 9 }, aircraft: { aircraft_type_id: 'SP002', registration: 'HL1001' } },
    'AIRCRAFT_LEASE',
    -9,
    'SP002 · HL1001',
  ],
])('%s with %o books %s of %d', (path, reply, type, amount, description) => {
  const entry = planCashHistory(path, { economy, ...reply }, 'r1');
  expect(entry).toEqual({ source_key: 'request:r1', type, amount, balance_after: 2000, description });
});

test.each([
  ['/v1/missions/complete', { settlement: { net_earned: -200, session_id: 's1', txn_id: 't1' } }, 'txn:t1', -200],
  ['/v1/ai-missions/collect', { session_id: 's1', settlement: { net_earned: 70 } }, 'ai:s1', 70],
  ['/v1/economy/settle-week', { settled: true, settlement: { total: 70, txn_id: 't1' } }, 'txn:t1', -70],
  ['/v1/account/rename', { change: { target: 'company_name', cost: 70 } }, 'request:r1', -70],
])('%s with %o is known as %s', (path, reply, source_key, amount) => {
  expect(planCashHistory(path, { economy, ...reply }, 'r1')).toMatchObject({ source_key, amount });
});

test.each([
  ['a reply without a balance', '/v1/economy/loan/borrow', { economy: {}, loan: { amount: 5 } }],
  ['an amount of 0', '/v1/economy/loan/borrow', { loan: { amount: 0 } }],
  ['a missing part', '/v1/economy/loan/borrow', { loan: null }],
  ['an unknown sign', '/v1/shop/buy', { purchase: { price: -10, item_id: 'I1' } }],
  ['a week not settled', '/v1/economy/settle-week', { settled: false, settlement: { total: 5 } }],
  ['a fee paid before', '/v1/operations/check-ride/pay', { check_ride: { fee: 5, already_paid: true } }],
  ['a mission without transaction', '/v1/missions/complete', { settlement: { net_earned: 5 } }],
  ['another operation', '/v1/aircraft/renew-lease', { lease: { weekly_fee: 5 } }],
])('%s books nothing', (_why, path, reply) => {
  expect(planCashHistory(path, { economy, ...reply }, 'r1')).toBeNull();
});

const error = vi.spyOn(console, 'error');
let save: TemporarySave;
let store: SaveStore;

beforeEach(() => {
  error.mockReset().mockReturnValue(undefined);
  save = createTemporarySave();
  store = save.start();
});
afterEach(() => save.remove());

const record = (path: string, reply: object, requestId?: string) => {
  const db = store.getGameStateDb();
  recordCashHistory(
    store.getFlightLogDb(),
    path,
    { economy, ...reply },
    requestId,
    (id) => resolveLeaseAircraftDescription(db, id),
    (id) => resolveCashEmployeeDescription(db, id, 'ja', () => 'ハナ'),
  );
};

const readLedger = () => store.getFlightLogDb().prepare('SELECT type, amount, description FROM transaction_log').all();

const addAircraft = (db: Database) =>
  db.prepare("INSERT INTO owned_aircraft (name, reg, server_instance_id) VALUES ('Cessna', 'HL1001', ?)").run(aircraftId);

const renewal = {
  txn_id: 't9',
  aircraft_instance_id: aircraftId,
  created_at: '2026-01-02 03:04:05',
  delta: -40,
  balance_after: 1960,
};

test('money moves once, however often and after however many restarts a reply arrives', () => {
  const reply = { loan: { amount: 500 }, lease_renewals: [renewal, { ...renewal, txn_id: 't10', delta: 0 }] };
  record('/v1/economy/loan/borrow', reply, 'r1');
  record('/v1/economy/loan/borrow', reply, 'r1');
  store.finalizeAllSaves();
  store = save.start();
  record('/v1/economy/loan/borrow', reply, 'r1');
  record('/v1/state/sync', reply);

  expect(readLedger()).toEqual([
    { type: 'LOAN_TAKEN', amount: 500, description: '' },
    { type: 'AIRCRAFT_LEASE_RENEWAL', amount: -40, description: '' },
  ]);
});

test('what the save did not know yet gets its name when the reply comes again', () => {
  const maintenance = { session: { cost: 90, aircraft_instance_id: aircraftId }, lease_renewals: [renewal] };
  const promotion = { enhance: { money_cost: 7, instance_id: employeeId, from_tier: 1, to_tier: 2 } };
  record('/v1/maintenance/start', maintenance, 'r1');
  record('/v1/employees/enhance', promotion, 'r2');
  expect(readLedger()).toMatchObject([
    { description: aircraftId },
    { description: '' },
    { description: `${employeeId} | 1 → 2` },
  ]);

  addAircraft(store.getGameStateDb());
  store
    .getGameStateDb()
    .prepare(
      "INSERT INTO hired_employees (employee_id, name, current_rating, server_instance_id) VALUES ('PLT001', 'Hana', '', ?)",
    )
    .run(employeeId);
  record('/v1/maintenance/start', maintenance, 'r1');
  record('/v1/employees/enhance', promotion, 'r2');
  expect(readLedger()).toMatchObject([
    { description: 'Cessna · HL1001' },
    { description: 'Cessna · HL1001' },
    { description: 'ハナ | 1 → 2' },
  ]);
});

test('a row that cannot be written is logged, and the next one is written all the same', () => {
  store.getFlightLogDb().exec(`CREATE TRIGGER refuse BEFORE INSERT ON transaction_log WHEN NEW.type = 'LOAN_TAKEN'
    BEGIN SELECT RAISE(ABORT, 'refused'); END`);
  record('/v1/economy/loan/borrow', { loan: { amount: 500 }, lease_renewals: [renewal] }, 'r1');
  expect(readLedger()).toMatchObject([{ type: 'AIRCRAFT_LEASE_RENEWAL' }]);
  expect(error).toHaveBeenCalledWith('[cash-history] local history write failed', expect.any(Error));
});

test.each([
  ['CHECK_RIDE_FEE', 'Jet', 'ko', 'Jet 기종 한정 자격'],
  ['CHECK_RIDE_FEE', '2', 'ja', 'Jet 型式限定資格'],
  ['CHECK_RIDE_FEE', 'Jet', 'en', 'Jet Type Rating'],
  ['CHECK_RIDE_FEE', '7', 'en', '7'],
  ['EMPLOYEE_BONUS', `${employeeId}|x2`, 'en', 'Hana | x2'],
  ['MAINTENANCE', aircraftId, 'en', ''],
  ['TRAVEL', aircraftId, 'en', aircraftId],
])('%s "%s" is shown in %s as "%s"', (type, description, language, shown) => {
  const raises = () => {
    throw new Error('no such table');
  };
  expect(displayCashHistory({ type, description }, raises, () => 'Hana', language)).toEqual({ type, description: shown });
});
