import { randomUUID } from 'node:crypto';
import { describe, expect, test } from 'vitest';
import { isoWeek } from '../company/weeklySettlement.ts';
import { acceptOffer, landFlight } from '../testFlightRequests.ts';
import { startTestGameServer } from '../testGameServer.ts';
import { createTestPlayer } from '../testPlayer.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
type Grant = Parameters<typeof switches.grant>[0];

const newCompany = async (grant: Grant = {}, hub = 'RKSI') => {
  const player = createTestPlayer(gameServer, randomUUID());
  const founded = await player.foundCompany(hub);
  switches.grant({ ...grant, google_sub: player.googleSub });
  return { ...player, aircraft: founded.aircraft_instance_id };
};

test('a company can borrow up to its loan limit, and repays no more than it owes', async () => {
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

describe('a company pays its running costs once a week', () => {
  const settle = ({ call }: Awaited<ReturnType<typeof newCompany>>) => call('POST /v1/economy/settle-week', { loyalties: [] });

  test('a weekly settlement that comes more than a week late still charges for only one week', async () => {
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
    // Parking costs 20 dollars a day for a small aircraft, and three times as much at a large airport.
    expect(costs).toEqual({ landing_fee, lighting_fee, parking_fee: 20 * 3 * 7, rent_fee: 8000 });
    expect(interest).toBe(1000);
    expect(total).toBe(landing_fee + lighting_fee + 420 + 8000 + salary + interest);
    expect(week.economy.balance).toBe(before.balance - total);
    expect(await settle(company)).toMatchObject({ settled: false });
    const left = Date.parse(week.economy.next_settlement_at) - Date.parse(before.next_settlement_at);
    expect(left).toBe(14 * 86_400_000);

    // The client itself adds this week's change of reputation. So the reply must contain the reputation from before the
    // settlement.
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
  ])('a weekly settlement that is due on %s belongs to the calendar week %s', (day, week) =>
    expect(isoWeek(Date.parse(`${day}T23:00:00Z`))).toBe(week),
  );
});

describe('a company can move its hub to another airport', () => {
  // Ulsan (RKPU) and Yeosu (RKJY) are medium airports, Incheon (RKSI) is a large one.
  test.each<[string, string, string, Grant, object]>([
    ['to a larger airport for money', 'RKPU', 'RKSI', {}, { amount: 20_000, is_refund: false }],
    ['to a smaller airport for a refund', 'RKSI', 'RKPU', {}, { amount: 10_000, is_refund: true }],
    [
      'to an airport of the same size for free the first time, even in debt',
      'RKPU',
      'RKJY',
      { economy: { balance: -1 } },
      { amount: 0, is_refund: false },
    ],
  ])('the price of moving the hub depends on the size of both airports (move: %s)', async (_, from, to, grant, transfer) => {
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
  ["stays small when the player's level is too low", { economy: { balance: 1e6, level: 9 } }, 'REQUIREMENT_NOT_MET'],
  ['stays small when the company has too little money', { economy: { balance: 499_999, level: 10 } }, 'INSUFFICIENT_FUNDS'],
  ['grows when level and money are just high enough', { economy: { balance: 500_000, level: 10 } }, 2],
  [
    'stays as it is when the reputation is too low',
    { economy: { balance: 1e6, level: 25, reputation: 39 }, office_level: 2 },
    'REQUIREMENT_NOT_MET',
  ],
  ['grows when the reputation is just high enough', { economy: { balance: 1e6, level: 25, reputation: 40 }, office_level: 2 }, 3],
  [
    "can't grow beyond its largest size",
    { economy: { balance: 1e9, level: 50, reputation: 100 }, office_level: 3 },
    'REQUIREMENT_NOT_MET',
  ],
])(
  "the office can grow only if the player's level, the company's money and its reputation are high enough (result: the office %s)",
  async (_, grant, expected) => {
    const { ask } = await newCompany(grant);
    const { data, refusal } = await ask('POST /v1/office/upgrade', {});
    expect(refusal ?? data?.company.office_level).toBe(expected);
  },
);

test('a journey without an aircraft costs the player a fare, and a journey with an aircraft costs its fuel', async () => {
  const { call, ask, aircraft } = await newCompany();
  const go = (to_icao: string, aircraft_instance_id: string | null) => ({ from_icao: 'EGLL', to_icao, aircraft_instance_id });
  const flown = await call('POST /v1/operations/travel', go('RKPC', aircraft));
  expect(flown.travel).toEqual({ to_icao: 'RKPC', with_aircraft: true, cost: 110 });
  expect(flown.movement.aircraft).toEqual([{ instance_id: aircraft, location_icao: 'RKPC' }]);
  const alone = await call('POST /v1/operations/travel', go('RKSI', null));
  expect(alone).toMatchObject({ travel: { cost: 119 }, current_airport_icao: 'RKSI', economy: { balance: 99_771 } });
  expect((await ask('POST /v1/operations/travel', go('RKPC', aircraft))).refusal).toBe('AIRCRAFT_NOT_AVAILABLE');
});

test('a player without money can travel back to their aircraft, but nowhere else', async () => {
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

test('the list of players who have the same hub is sent in pages', async () => {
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
