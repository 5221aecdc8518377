import { expect, test } from 'vitest';
import { findCompanyChangingCall } from '../../serverLink/changes.ts';
import { planCashHistory } from './cashEntriesFromReply.ts';

const plan = (path: string, reply: object) =>
  planCashHistory(findCompanyChangingCall(path)?.money ?? null, { economy, ...reply }, 'r1');

const economy = { balance: 2000 };

test.each([
  ['/v1/economy/loan/borrow', { loan: { amount: 500 } }, 'LOAN_TAKEN', 500, ''],
  ['/v1/economy/loan/repay', { loan: { amount: 500 } }, 'LOAN_REPAID', -500, ''],
  ['/v1/hubs/designate', { transfer: { amount: 300, is_refund: false, icao: 'RKSS' } }, 'HUB_TRANSFER', -300, 'RKSS'],
  ['/v1/hubs/designate', { transfer: { amount: 300, is_refund: true, icao: 'RKSS' } }, 'HUB_TRANSFER', 300, 'RKSS'],
  ['/v1/office/upgrade', { upgrade: { cost: 9, from_level: 1, to_level: 2 } }, 'OFFICE_UPGRADE', -9, '1 → 2'],
  ['/v1/operations/check-ride/pay', { check_ride: { fee: 9, rating_index: 2 } }, 'CHECK_RIDE_FEE', -9, 'Jet'],
  ['/v1/operations/travel', { travel: { cost: 9, to_icao: 'RKPC', with_aircraft: 1 } }, 'TRAVEL_FUEL', -9, 'RKPC'],
  ['/v1/employees/hire-contract', { contract: { fee: 9 }, employees: [{ instance_id: 'e1' }] }, 'HIRE_CONTRACT', -9, 'e1'],
  ['/v1/employees/hire-contract', { contract: { fee: 9 }, employees: [{ instance_id: 'e1' }, {}] }, 'HIRE_CONTRACT', -9, ''],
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
])(
  'a server reply to %s that contains %o adds a ledger entry of type %s with the amount %d',
  (path, reply, type, amount, description) => {
    const entry = plan(path, reply);
    expect(entry).toEqual({ source_key: 'request:r1', type, amount, balance_after: 2000, description });
  },
);

test.each([
  ['/v1/missions/complete', { settlement: { net_earned: -200, session_id: 's1', txn_id: 't1' } }, 'txn:t1', -200],
  ['/v1/ai-missions/collect', { session_id: 's1', settlement: { net_earned: 70 } }, 'ai:s1', 70],
  ['/v1/economy/settle-week', { settled: true, settlement: { total: 70, txn_id: 't1' } }, 'txn:t1', -70],
  ['/v1/account/rename', { change: { target: 'company_name', cost: 70 } }, 'request:r1', -70],
])('a server reply to %s that contains %o adds a ledger entry with the unique key %s', (path, reply, source_key, amount) => {
  expect(plan(path, reply)).toMatchObject({ source_key, amount });
});

test.each([
  ['a reply without a balance', '/v1/economy/loan/borrow', { economy: {}, loan: { amount: 5 } }],
  ['an amount of 0', '/v1/economy/loan/borrow', { loan: { amount: 0 } }],
  ['a reply with a missing part', '/v1/economy/loan/borrow', { loan: null }],
  ['a negative price', '/v1/shop/buy', { purchase: { price: -10, item_id: 'I1' } }],
  ["a week that isn't settled", '/v1/economy/settle-week', { settled: false, settlement: { total: 5 } }],
  ['a check ride that was paid before', '/v1/operations/check-ride/pay', { check_ride: { fee: 5, already_paid: true } }],
  ['a mission without a transaction id', '/v1/missions/complete', { settlement: { net_earned: 5 } }],
  ["an operation that isn't booked from its reply", '/v1/aircraft/renew-lease', { lease: { weekly_fee: 5 } }],
])('no ledger entry is added for %s', (_why, path, reply) => {
  expect(plan(path, reply)).toBeNull();
});
