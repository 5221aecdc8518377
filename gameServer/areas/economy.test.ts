import { randomUUID } from 'node:crypto';
import { describe, expect, test } from 'vitest';
import { isoWeek } from '../company/weeklySettlement.ts';
import { acceptOffer, landFlight } from '../testFlight.ts';
import { createTestPlayer } from '../testPlayer.ts';
import { startTestSandbox } from '../testSandbox.ts';

const sandbox = await startTestSandbox();
const { switches } = sandbox;
type Grant = Parameters<typeof switches.grant>[0];

const newCompany = async (grant: Grant = {}, hub = 'RKSI') => {
  const player = createTestPlayer(sandbox, randomUUID());
  const founded = await player.foundCompany(hub);
  switches.grant({ ...grant, google_sub: player.googleSub });
  return { ...player, aircraft: founded.aircraft_instance_id };
};

test('a company borrows up to its limit and repays what it has', async () => {
  const { call, ask } = await newCompany();
  const { economy } = await call('POST /v1/economy/loan/borrow', { amount: 20_000 });
  expect(economy).toMatchObject({ balance: 120_000, loan_amount: 20_000 });
  expect((await ask('POST /v1/economy/loan/borrow', { amount: 10_000_000 })).refusal).toBe('LOAN_LIMIT');
  expect(await call('POST /v1/economy/loan/repay', { amount: 500_000 })).toMatchObject({
    loan: { amount: 20_000 },
    economy: { balance: 100_000, loan_amount: 0 },
  });
  const poor = await newCompany({ economy: { balance: 0, loan_amount: 10_000 } });
  expect((await poor.ask('POST /v1/economy/loan/repay', { amount: 500 })).refusal).toBe('INSUFFICIENT_FUNDS');
});

describe('a week', () => {
  const settle = ({ call }: Awaited<ReturnType<typeof newCompany>>) => call('POST /v1/economy/settle-week', { loyalties: [] });

  test('is paid once, with the fees of its flights, however late', async () => {
    const company = await newCompany({ economy: { loan_amount: 10_000 } });
    expect(await settle(company)).toMatchObject({ settled: false, reason: 'not_due' });
    const token = await acceptOffer(company, company.aircraft);
    const flight = await landFlight(company, token, company.aircraft);
    const { economy: before } = await company.call('POST /v1/missions/complete', { offer_token: token });

    switches.clock({ advance_sec: 16 * 86_400 });
    const week = await settle(company);
    if (!week.settled) throw new Error('NOT_SETTLED');
    const { costs, salary, interest, total } = week.settlement;
    const { landing_fee, lighting_fee } = flight.settlement;
    // A week beside the runway of a large airport; the first HR employee is paid less for her own skill.
    expect(costs).toEqual({ landing_fee, lighting_fee, parking_fee: 20 * 3 * 7, rent_fee: 8000 });
    expect(interest).toBe(1000);
    expect(total).toBe(landing_fee + lighting_fee + 420 + 8000 + salary + interest);
    expect(week.economy.balance).toBe(before.balance - total);
    expect(await settle(company)).toMatchObject({ settled: false });
    const left = Date.parse(week.economy.next_settlement_at) - Date.parse(before.next_settlement_at);
    expect(left).toBe(14 * 86_400_000);

    // The reply doesn't show what the client adds by itself.
    expect(week.economy.reputation).toBe(before.reputation);
    const { economy } = await company.call('GET /v1/state/sync', {});
    expect(economy).toMatchObject({ reputation: before.reputation + 1, version: week.economy.version + 1 });
    switches.clock({ advance_sec: 7 * 86_400 });
    expect(await settle(company)).toMatchObject({ settlement: { costs: { landing_fee: 0, lighting_fee: 0 } } });
    switches.clock({ reset: true });
  });

  test.each([
    ['2026-12-31', '2026-W53'],
    ['2027-01-01', '2026-W53'],
    ['2027-01-04', '2027-W01'],
    ['2024-12-30', '2025-W01'],
  ])('of %s is %s', (day, week) => expect(isoWeek(Date.parse(`${day}T23:00:00Z`))).toBe(week));
});

describe('the hub moves', () => {
  // Ulsan and Yeosu are of medium size, Incheon is large.
  test.each<[string, string, string, Grant, object]>([
    ['up for money', 'RKPU', 'RKSI', {}, { amount: 20_000, is_refund: false }],
    ['down for a refund', 'RKSI', 'RKPU', {}, { amount: 10_000, is_refund: true }],
    [
      'free between equals the first time, also in debt',
      'RKPU',
      'RKJY',
      { economy: { balance: -1 } },
      { amount: 0, is_refund: false },
    ],
  ])('%s', async (_, from, to, grant, transfer) => {
    const { call, ask } = await newCompany(grant, from);
    const moved = await call('POST /v1/hubs/designate', { icao: to });
    expect(moved.transfer).toMatchObject(transfer);
    expect(moved.company).toMatchObject({ hub: { icao: to }, hub_transfer_used: true });
    expect(moved.employees).toMatchObject([{ role: 'HR', status: 'ASSIGNED', assigned_icao: to, location_icao: to }]);
    expect((await ask('POST /v1/hubs/designate', { icao: from })).refusal).toBe('HUB_TRANSFER_COOLDOWN');
    switches.clock({ advance_sec: 86_400 });
    expect((await call('GET /v1/company', {})).company.hub_transfer_available_at).toBeNull();
    switches.clock({ reset: true });
  });
});

test.each<[string, Grant, string | number]>([
  ['too young', { economy: { balance: 1e6, level: 9 } }, 'REQUIREMENT_NOT_MET'],
  ['too poor', { economy: { balance: 499_999, level: 10 } }, 'INSUFFICIENT_FUNDS'],
  ['just good enough', { economy: { balance: 500_000, level: 10 } }, 2],
  ['without a name', { economy: { balance: 1e6, level: 25, reputation: 39 }, office_level: 2 }, 'REQUIREMENT_NOT_MET'],
  ['well known', { economy: { balance: 1e6, level: 25, reputation: 40 }, office_level: 2 }, 3],
  ['at the top', { economy: { balance: 1e9, level: 50, reputation: 100 }, office_level: 3 }, 'REQUIREMENT_NOT_MET'],
])('a company %s asks for a larger office', async (_, grant, expected) => {
  const { ask } = await newCompany(grant);
  const { data, refusal } = await ask('POST /v1/office/upgrade', {});
  expect(refusal ?? data?.company.office_level).toBe(expected);
});

test('the player travels alone, or with his aircraft and for its fuel', async () => {
  const { call, ask, aircraft } = await newCompany();
  const go = (to_icao: string, aircraft_instance_id: string | null) => ({ from_icao: 'EGLL', to_icao, aircraft_instance_id });
  const flown = await call('POST /v1/operations/travel', go('RKPC', aircraft));
  expect(flown.travel).toEqual({ to_icao: 'RKPC', with_aircraft: true, cost: 110 });
  expect(flown.movement.aircraft).toEqual([{ instance_id: aircraft, location_icao: 'RKPC' }]);
  const alone = await call('POST /v1/operations/travel', go('RKSI', null));
  expect(alone).toMatchObject({ travel: { cost: 119 }, current_airport_icao: 'RKSI', economy: { balance: 99_771 } });
  expect((await ask('POST /v1/operations/travel', go('RKPC', aircraft))).refusal).toBe('AIRCRAFT_NOT_AVAILABLE');
});

test('without money the player gets back to his aircraft, and nowhere else', async () => {
  const { call, ask, aircraft, googleSub } = await newCompany();
  const go = (to_icao: string, aircraft_instance_id: string | null = null) => ({
    from_icao: null,
    to_icao,
    aircraft_instance_id,
  });
  await call('POST /v1/operations/travel', go('RKPC'));
  switches.grant({ google_sub: googleSub, economy: { balance: -50_000 } });
  expect((await ask('POST /v1/operations/travel', go('RKPU'))).refusal).toBe('INSUFFICIENT_FUNDS');
  expect(await call('POST /v1/operations/travel', go('RKSI'))).toMatchObject({ economy: { balance: -50_119 } });
  expect((await ask('POST /v1/operations/travel', go('RKPC', aircraft))).refusal).toBe('INSUFFICIENT_FUNDS');
});

test('players see who shares their hub, page by page, and which hubs are popular', async () => {
  const { call } = await newCompany({}, 'EGLL');
  for (let other = 0; other < 2; other += 1) await newCompany({}, 'EGLL');
  const first = await call('GET /v1/community/hubs/users', { icao: 'EGLL', limit: '2' });
  expect(first).toMatchObject({ total_count: 3, users: [{ level: 1 }, { level: 1 }] });
  const after_user_id = String(first.next_after_user_id);
  const rest = await call('GET /v1/community/hubs/users', { icao: 'EGLL', limit: '2', after_user_id });
  expect(rest).toMatchObject({ users: [{ level: 1 }], next_after_user_id: null });
  expect([...first.users, ...rest.users].filter(({ is_self }) => is_self)).toHaveLength(1);
  const { hubs } = await call('GET /v1/community/hubs/popular', { limit: '2' });
  expect(hubs).toContainEqual({ hub_icao: 'EGLL', user_count: 3 });
});
