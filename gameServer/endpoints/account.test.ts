import { randomUUID } from 'node:crypto';
import { describe, expect, test } from 'vitest';
import type { ServerRequest } from '../../rules/records/server/calls.ts';
import { startTestGameServer } from '../testGameServer.ts';
import { createTestPlayer } from '../testPlayer.ts';
import { findStateFaults } from '../testStateFaultFinder.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
const newPlayer = () => createTestPlayer(gameServer, randomUUID());

test('a new company has an aircraft and an HR employee, and its hub counts as visited', async () => {
  const player = newPlayer();
  const empty = await player.call('GET /v1/state/sync', {});
  expect(empty).toMatchObject({ migration: { economy_imported: false }, economy: null, company: null, aircraft: [] });
  const { economy, aircraft_instance_id, employee_instance_id } = await player.foundCompany('RK13');
  expect(economy).toMatchObject({ balance: 110_000, special_currency: 10, reputation: 20, level: 1 });
  expect(await player.call('GET /v1/state/sync', {})).toMatchObject({
    migration: { economy_imported: true },
    company: { hub: { icao: 'RK13' }, current_airport_icao: 'RK13' },
    aircraft: [{ instance_id: aircraft_instance_id, local_id: 1, aircraft_type_id: 'SP002', location_icao: 'RK13' }],
    employees: [{ instance_id: employee_instance_id, local_id: 1, employee_type_id: 'HRM005', assigned_icao: 'RK13' }],
    visited_airports: ['RK13'],
  });
});

test('for a player without a company, the server returns empty lists of contracts, hubs and employees', async () => {
  const { call, ask } = newPlayer();
  expect(await call('GET /v1/competitive-contracts', {})).toEqual({ contracts: [], pending_batches: [] });
  expect(await call('GET /v1/community/hubs/popular', {})).toEqual({ hubs: [] });
  expect(await call('GET /v1/employees', {})).toEqual({ employees: [] });
  expect((await ask('GET /v1/company', {})).refusal).toBe('NOT_INITIALIZED');
});

describe('players and companies can be renamed', () => {
  const rich = { economy: { balance: 300_000 } };
  test.each<[string, ServerRequest<'POST /v1/account/rename'>, object, string | number]>([
    ['the player gets a new name', { target: 'nickname', name: '하늘' }, rich, 200_000],
    ['the company gets a new name', { target: 'company_name', name: 'A' }, rich, 0],
    ['the company has too little money', { target: 'company_name', name: 'A' }, {}, 'NAME_CHANGE_INSUFFICIENT_BALANCE'],
    ['the new name has only one character', { target: 'nickname', name: '🛩' }, rich, 'INVALID_REQUEST'],
    ['the new name has 26 characters', { target: 'company_name', name: '🛩'.repeat(26) }, rich, 'INVALID_REQUEST'],
  ])(
    "a new name costs a fee, and is refused if it is too short or too long, or if the company can't pay the fee (case: %s)",
    async (_, wish, grant, expected) => {
      const player = newPlayer();
      await player.foundCompany();
      switches.grant({ google_sub: player.googleSub, ...grant });
      const { data, refusal } = await player.ask('POST /v1/account/rename', wish);
      expect(refusal ?? data?.economy.balance).toBe(expected);
      if (data) expect(data.account).toMatchObject({ [wish.target]: wish.name });
    },
  );
});

test('a player who claims a reward mail twice gets its miles only once', async () => {
  const player = newPlayer();
  await player.foundCompany();
  switches.mail({ special_amount: 7, subject: 'Thank you' });
  const { mails } = await player.call('GET /v1/reward-mails', {});
  const campaign_id = mails[0]?.campaign_id ?? '';
  const first = await player.call('POST /v1/reward-mails/claim', { campaign_id });
  expect(first).toMatchObject({ economy: { special_currency: 17 }, mail: { claimed_at: expect.any(String) } });
  expect(await player.call('POST /v1/reward-mails/claim', { campaign_id })).toEqual(first);
});

test('an old save counts as imported only after the server has received all of its parts', async () => {
  const player = newPlayer();
  const isImported = async () => (await player.call('GET /v1/state/sync', {})).migration.economy_imported;
  const snapshot = {
    balance: 5000,
    special_currency: 3,
    loan_amount: 100,
    xp: 10,
    level: 4,
    reputation: 55,
    flight_seconds_acc: 0,
    cycle_started_at: '',
    next_settlement_at: '',
    last_settled_at: null,
    server_time: '',
  } as const;
  const aircraft = {
    local_id: 5,
    aircraft_type_id: 'SP002',
    registration: 'HL1',
    reg_country: 'KR',
    location_icao: 'RKSS',
    remaining_life_hours: 20,
    total_flight_sec: 3600,
    hobbs_hours: 1,
    last_maintenance_hobbs: null,
    craft_grade: null,
    hub_visited_ever: null,
  };
  const person = { dup_cards: 0, enhancement_tier: 1, current_level: 3, current_rating: null, loyalty: 70, status: 'ASSIGNED' };
  const state = {
    // If a damaged save lacks its hub, the server uses the player's current airport as the hub.
    hub_icao: null,
    current_airport_icao: 'RKSS',
    office_level: 2,
    hub_transfer_used: true,
    training_manual: 4,
    pilot_rating_index: 1,
    career: { total_flights: 3, total_distance_nm: 9, total_flight_sec: 60, total_earnings: 5, ai_missions_done: 2 },
    items: [{ item_id: 'ITM_XP_BOOST_A', quantity: 2 }],
  };

  const economy = () => player.call('POST /v1/migration/import-economy', { source: 'LOCAL_SAVE', snapshot });
  expect((await economy()).economy).toMatchObject({ balance: 5000, level: 4, next_settlement_at: expect.stringContaining('T') });
  const lost = { ...aircraft, local_id: 6, location_icao: null };
  const { imported } = await player.call('POST /v1/migration/import-aircraft', { aircraft: [aircraft, lost] });
  expect(imported).toMatchObject([{ local_id: 5, instance_id: expect.any(String) }, { local_id: 6 }]);
  const employees = [7, 8].map((local_id) => ({ ...person, local_id, employee_type_id: 'HRM005' }));
  expect((await player.call('POST /v1/migration/import-employees', { employees })).imported).toHaveLength(1);
  expect(await isImported()).toBe(false);
  await player.call('POST /v1/migration/import-state', { state });
  expect(await isImported()).toBe(true);
  expect((await economy()).economy.balance).toBe(5000);
  const whole = await player.call('GET /v1/state/sync', {});
  expect(whole.company).toMatchObject({ hub: { icao: 'RKSS' } });
  expect(whole.employees).toMatchObject([{ local_id: 7, assigned_icao: 'RKSS' }]);
  expect(whole.aircraft).toMatchObject([{ location_icao: 'RKSS' }, { location_icao: 'RKSS', max_life_hours: 250 }]);
  expect(findStateFaults(whole, [])).toEqual([]);
});

test('a player who reports the same airport problem twice creates only one report', async () => {
  const { call } = newPlayer();
  const report = { airport_icao: 'RKSI', reason: 'NO_RUNWAY' } as const;
  expect(await call('POST /v1/airports/reports', report)).toEqual({ created: true, already_reported: false });
  expect(await call('POST /v1/airports/reports', report)).toEqual({ created: false, already_reported: true });
});
