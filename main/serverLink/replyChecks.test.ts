import { expect, test } from 'vitest';
import { validateMutationResponse } from './replyChecks.ts';
import { type MutationName, V1_MUTATIONS } from './serverCalls.ts';

const economy = {
  balance: 1,
  special_currency: 0,
  version: 3,
  loan_amount: 0,
  xp: 0,
  level: 1,
  reputation: 20,
  flight_seconds_acc: 0,
  cycle_started_at: '2024-01-01T00:00:00Z',
  next_settlement_at: '2024-01-08T00:00:00Z',
  last_settled_at: null,
};
const employee = {
  instance_id: 'e1',
  employee_type_id: 'PLT001',
  status: 'ASSIGNED',
  role: 'PILOT',
  location_icao: 'RKSI',
  assigned_icao: null,
  assigned_aircraft_instance_id: null,
  pilot_slot: null,
};
const crash = {
  economy,
  offer_id: 'o1',
  failure_reason: 'CRASH',
  reputation_delta: -7,
  returned: false,
};
const flight = {
  economy,
  settlement: { discovery_xp: 0, discovery_airport_icao: null, flight_time_sec: 600, credited_sec: 599 },
  aircraft: [],
  visited_airports: ['RKSI'],
  crew_growth: [],
  movement: null,
  lease_returned: false,
};
const career = { total_flights: 1, total_distance_nm: 1, total_flight_sec: 1, total_earnings: 1 };
const timed = (credited_sec: number) => ({ ...flight.settlement, credited_sec, time_policy: 'COMPLETE_CLICK_V1' });
const assigned = { employees: [employee], economy: null, relocation: null, movement: null };
const renamed = {
  account: { nickname: 'Ada', company_name: null, company_tag: null },
  economy,
  change: { target: 'nickname', name: 'Ada', cost: 100_000, txn_id: 't1' },
};

const contractPath = (action: string): `/${string}` => `/v1/competitive-contracts/c1/${action}`;
const claimed = { contract: { contract_id: 'c1' }, token: 't', claimed_aircraft_instance_id: 'a1' };

type Case = [call: MutationName | `/${string}`, data: unknown, code?: string];
const cases: Case[] = [
  ['loanBorrow', { economy, loan: { amount: 5 } }],
  ['loanBorrow', { economy, loan: { amount: '5' } }, 'AUTHORITATIVE_RESPONSE_INVALID:loanBorrow'],
  ['loanBorrow', { economy: { ...economy, balance: null }, loan: { amount: 5 } }, 'AUTHORITATIVE_RESPONSE_INVALID:loanBorrow'],
  ['feedbackSubmit', {}, 'AUTHORITATIVE_RESPONSE_REQUIRED'],
  ['feedbackSubmit', [1], 'AUTHORITATIVE_RESPONSE_REQUIRED'],
  ['missionCrash', crash],
  ['missionCrash', { ...crash, reputation_delta: -0.5 }],
  ['missionCrash', { ...crash, reputation_delta: -8 }, 'AUTHORITATIVE_RESPONSE_INVALID:missionCrash'],
  ['missionCrash', { ...crash, reputation_delta: 0.5 }, 'AUTHORITATIVE_RESPONSE_INVALID:missionCrash'],
  ['missionComplete', flight],
  ['missionComplete', { ...flight, settlement: timed(600), career }],
  ['missionComplete', { ...flight, settlement: timed(600) }, 'AUTHORITATIVE_RESPONSE_INVALID:missionComplete'],
  ['missionComplete', { ...flight, settlement: timed(599), career }, 'AUTHORITATIVE_RESPONSE_INVALID:missionComplete'],
  ['missionComplete', { ...flight, settlement: null }, 'AUTHORITATIVE_RESPONSE_INVALID:missionComplete'],
  // `replyShapes.ts` doesn't name the fields that are added here. They are checked all the same, because the save stores them.
  ['missionComplete', { ...flight, employees: null }, 'EMPLOYEE_RESPONSE_INVALID'],
  ['missionLeaseAbandon', { returned: true, aircraft: null, economy: null, movement: null }],
  ['missionLeaseAbandon', { returned: true, aircraft: {} }, 'AIRCRAFT_RESPONSE_INVALID'],
  ['missionLeaseAbandon', { returned: true, inventory: [{ item_id: 'I1' }] }, 'INVENTORY_RESPONSE_INVALID'],
  ['employeeAssign', assigned],
  ['employeeAssign', { ...assigned, relocation: undefined }, 'AUTHORITATIVE_RESPONSE_INVALID:employeeAssign'],
  ['settleWeek', { economy, settled: false, reason: 'not_due' }],
  ['settleWeek', { economy, settled: true }, 'AUTHORITATIVE_RESPONSE_INVALID:settleWeek'],
  ['accountRename', renamed],
  ['accountRename', { ...renamed, change: { ...renamed.change, cost: 1 } }, 'AUTHORITATIVE_RESPONSE_INVALID:accountRename'],
  [contractPath('claim'), claimed],
  [contractPath('claim'), { ...claimed, claimed_aircraft_instance_id: null }, 'CLAIM_RESPONSE_INVALID'],
  [contractPath('start'), claimed, 'START_RESPONSE_INVALID'],
  [contractPath('abandon'), { contract_id: 'c1' }, 'ABANDON_RESPONSE_INVALID'],
  [contractPath('x/claim'), claimed, 'UNKNOWN_MUTATION_RESPONSE_CONTRACT'],
];

test.each<Case>(cases)(
  'a server reply to %s is accepted only if its data is complete and valid (reply: %j)',
  (call, data, code) => {
    const path = call in V1_MUTATIONS ? V1_MUTATIONS[call as MutationName] : call;
    const check = () => validateMutationResponse(path, data);
    if (code) expect(check).toThrow(new Error(code));
    else expect(check).not.toThrow();
  },
);
