import { randomUUID } from 'node:crypto';
import { afterEach, describe, expect, test } from 'vitest';
import type { EndpointContext } from '../endpointDefinition.ts';
import { createLease } from '../fleet/leases.ts';
import type { Aircraft } from '../playerGameState.ts';
import { addCaptainToAircraft, createTestCompany } from '../testCompany.ts';
import { acceptOffer, landFlight } from '../testFlightRequests.ts';
import { startTestGameServer } from '../testGameServer.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
afterEach(() => switches.clock({ reset: true }));
const DAY_SEC = 86_400;

/** Creates a company with a pilot on board its first aircraft, and applies `changes` to that aircraft. */
const createOwner = (changes: Partial<Aircraft> = {}, prepare: (context: EndpointContext) => void = () => undefined) =>
  createTestCompany(gameServer, (context) => {
    const [aircraft] = context.game.aircraft;
    addCaptainToAircraft(context);
    Object.assign(aircraft ?? {}, changes);
    prepare(context);
  });

describe('the player can sell an aircraft', () => {
  test('an aircraft is sold for half the value of its remaining life, and its pilots lose their seats', async () => {
    const { call, ask, aircraft: instance_id } = await createOwner({ remaining_life_hours: 100 });
    const sold = await call('POST /v1/aircraft/sell', { instance_id });
    // The aircraft has 100 of its 250 hours left, and a new one costs 45,000 dollars. The sale pays half of the remaining value.
    expect(sold).toMatchObject({ sale: { price: 9000 }, economy: { balance: 1_009_000 } });
    expect(sold.employees).toMatchObject([{ status: 'UNASSIGNED', assigned_aircraft_instance_id: null, pilot_slot: null }]);
    expect((await call('GET /v1/state/sync', {})).aircraft).toEqual([]);
    expect((await ask('POST /v1/aircraft/sell', { instance_id })).refusal).toBe('AIRCRAFT_NOT_AVAILABLE');
  });

  test.each<[string, Partial<Aircraft>]>([
    ['leased', { lease: createLease(Date.now(), 9000) }],
    ['on its way', { transit_to_icao: 'RKPC' }],
    ['in the workshop', { maintenance_status: 'IN_MAINTENANCE' }],
  ])("an aircraft that is %s can't be sold", async (_, changes) => {
    const { ask, aircraft: instance_id } = await createOwner(changes);
    expect((await ask('POST /v1/aircraft/sell', { instance_id })).refusal).toBe('AIRCRAFT_NOT_AVAILABLE');
  });
});

describe('the player can lease an aircraft by the week', () => {
  const createTenant = (balance: number) =>
    createOwner({}, (context) => {
      const { game, now } = context;
      context.book(balance - game.economy.balance, 'GRANT');
      for (const one of game.aircraft) one.lease = createLease(now, 9000);
    });
  const leaseOf = async ({ call }: Awaited<ReturnType<typeof createTenant>>) =>
    (await call('GET /v1/state/sync', {})).aircraft[0]?.lease ?? null;

  test('a weekly lease can be renewed for the same fee when the week is over', async () => {
    const tenant = await createTenant(10_000);
    const { call, ask, aircraft: instance_id } = tenant;
    const expected_due_at = (await leaseOf(tenant))?.lease_due_at ?? '';
    const renewal = { instance_id, expected_due_at };
    expect((await ask('POST /v1/aircraft/renew-lease', renewal)).refusal).toBe('NOT_YET');
    switches.clock({ advance_sec: 8 * DAY_SEC });
    expect((await leaseOf(tenant))?.renewal_pending).toBe(true);
    await expect(acceptOffer(tenant, instance_id)).rejects.toThrow('AIRCRAFT_NOT_AVAILABLE');

    const requestId = randomUUID();
    const renewed = await call('POST /v1/aircraft/renew-lease', renewal, requestId);
    const { economy, lease } = renewed;
    expect(renewed).toMatchObject({ lease_renewals: [{ txn_id: lease.txn_id, delta: -9000, balance_after: 1000 }] });
    expect(await call('POST /v1/aircraft/renew-lease', renewal, requestId)).toEqual(renewed);
    expect([economy.balance, lease.weekly_fee]).toEqual([1000, 9000]);
    expect(Date.parse(lease.lease_due_at) - Date.parse(expected_due_at)).toBeGreaterThanOrEqual(8 * DAY_SEC * 1000);
    expect((await ask('POST /v1/aircraft/renew-lease', renewal)).refusal).toBe('LEASE_CHANGED');
  });

  test.each([
    ['the company has just enough money', 9000, 0],
    ['the company has one dollar too little', 8999, 8999],
  ])(
    'an expired lease that the player ignores for three days is renewed if the company can pay, and otherwise ends (case: %s)',
    async (_, balance, left) => {
      const tenant = await createTenant(balance);
      switches.clock({ advance_sec: 10 * DAY_SEC + 1 });
      expect((await leaseOf(tenant))?.renewal_pending).toBe(balance === 9000 ? false : undefined);
      const { economy, employees } = await tenant.call('GET /v1/state/sync', {});
      expect(economy?.balance).toBe(left);
      expect(employees.at(-1)?.status).toBe(balance === 9000 ? 'ASSIGNED' : 'UNASSIGNED');
    },
  );

  test('a leased aircraft can get maintenance and fly without a mission even after its lease has run out', async () => {
    const { call, aircraft } = await createOwner({ location_icao: 'RKPC', hobbs_hours: 10 }, ({ game, now }) => {
      for (const one of game.aircraft) one.lease = createLease(now - 8 * DAY_SEC * 1000, 9000);
    });
    const arrive = async (to_icao: string) => {
      switches.clock({ advance_sec: 10_000 });
      await call('POST /v1/operations/transit/arrive', { aircraft_instance_id: aircraft, to_icao, expected_arrives_at: null });
    };
    const wish = { aircraft_instance_id: aircraft, cost_item_id: null, time_item_id: null };
    const { session } = await call('POST /v1/maintenance/start', wish);
    switches.clock({ advance_sec: session.duration_sec });
    await call('POST /v1/maintenance/complete', session);
    await call('POST /v1/operations/relocate', { aircraft_instance_id: aircraft, to_icao: 'RKPU', kind: 'FERRY' });
    await arrive('RKPU');
    await call('POST /v1/operations/relocate', { aircraft_instance_id: aircraft, to_icao: 'RKSI', kind: 'HUB_MOVE' });
    await arrive('RKSI');
    expect((await call('GET /v1/state/sync', {})).aircraft).toMatchObject([{ location_icao: 'RKSI' }]);
  });

  test("the lease of a worn-out aircraft can't be renewed: the owner takes the aircraft back", async () => {
    const tenant = await createTenant(1_000_000);
    const [{ instance_id = '', lease = null } = {}] = (await tenant.call('GET /v1/state/sync', {})).aircraft;
    tenant.change(({ game }) => {
      for (const one of game.aircraft) one.remaining_life_hours = 0;
    });
    switches.clock({ advance_sec: 7 * DAY_SEC - 5 });
    const renewal = { instance_id, expected_due_at: lease?.lease_due_at ?? '' };
    expect((await tenant.ask('POST /v1/aircraft/renew-lease', renewal)).refusal).toBe('AIRCRAFT_NOT_AVAILABLE');
    switches.clock({ advance_sec: 10 });
    const { aircraft, economy, lease_return_events } = await tenant.call('GET /v1/state/sync', {});
    expect([aircraft, economy?.balance]).toEqual([[], 1_000_000]);
    expect(lease_return_events).toMatchObject([{ aircraft_instance_id: instance_id, required_fee: 0 }]);
  });

  test('an aircraft whose lease has run out goes back to its owner only after its last flight is paid', async () => {
    const tenant = await createTenant(0);
    const { call, aircraft } = tenant;
    const token = await acceptOffer(tenant, aircraft);
    const { settlement } = await landFlight(tenant, token, aircraft);
    switches.clock({ advance_sec: 20 * DAY_SEC });
    const paid = await call('POST /v1/missions/complete', { offer_token: token });
    expect(paid.economy.balance).toBe(settlement.net_earned);
    expect(await leaseOf(tenant)).toBeNull();
    expect(tenant.change(({ game }) => game.leaseReturns)).toMatchObject([
      { aircraft_instance_id: aircraft, required_fee: 9000 },
    ]);
  });

  test("the player can't return a leased aircraft before its last flight is paid", async () => {
    const tenant = await createTenant(0);
    const { call, ask, aircraft: instance_id } = tenant;
    const offer_token = await acceptOffer(tenant, instance_id);
    await landFlight(tenant, offer_token, instance_id);
    expect((await ask('POST /v1/aircraft/return-lease', { instance_id })).refusal).toBe('AIRCRAFT_NOT_AVAILABLE');
    await call('POST /v1/missions/complete', { offer_token });
    expect(await call('POST /v1/aircraft/return-lease', { instance_id })).toEqual({ instance_id });
    expect((await call('GET /v1/state/sync', {})).aircraft).toEqual([]);
  });
});

describe('the player can send an aircraft to another airport', () => {
  test('an aircraft that is sent to another airport arrives with its crew once the flight time has passed', async () => {
    const { call, ask, aircraft: aircraft_instance_id } = await createOwner();
    const { relocation, aircraft } = await call('POST /v1/operations/relocate', {
      aircraft_instance_id,
      to_icao: 'RKPC',
      kind: 'FERRY',
    });
    expect(relocation.cost).toBe(119);
    expect(aircraft).toMatchObject({ location_icao: 'RKSI', transit_to_icao: 'RKPC', transit_arrives_at: relocation.arrives_at });
    const arrival = { aircraft_instance_id, to_icao: 'RKPC', expected_arrives_at: relocation.arrives_at };
    const arrive = (changes: Partial<typeof arrival> = {}) =>
      ask('POST /v1/operations/transit/arrive', { ...arrival, ...changes });
    expect((await arrive()).refusal).toBe('NOT_YET');
    // The ferry takes 351 seconds: a twentieth of the real flight of 238 nautical miles at 122 knots. The server lets it arrive
    // up to 15 seconds earlier.
    switches.clock({ advance_sec: 351 - 5 - 10 });
    expect((await arrive({ to_icao: 'RKSS' })).refusal).toBe('STALE_TRANSIT_EVENT');
    const { data } = await arrive();
    expect(data?.aircraft).toMatchObject({ location_icao: 'RKPC', transit_to_icao: null, transit_arrives_at: null });
    expect(data?.employees).toMatchObject([{ role: 'PILOT', location_icao: 'RKPC' }]);
    expect(data?.movement).toMatchObject({ cause: 'FERRY_COMPLETE', user: null, aircraft: [{ location_icao: 'RKPC' }] });
    expect((await arrive()).data?.movement).toBeNull();
  });

  test.each<[string, 'FERRY' | 'HUB_MOVE', string, string | number]>([
    ['free flight to the hub', 'HUB_MOVE', 'RKSI', 0],
    ['free flight to another airport', 'HUB_MOVE', 'RKSS', 'INVALID_DESTINATION'],
    ['flight to its present airport', 'FERRY', 'RKPC', 'INVALID_DESTINATION'],
  ])(
    "an aircraft can fly for free only to the hub, and can't be sent to its present airport (case: %s)",
    async (_, kind, to_icao, expected) => {
      const { ask, aircraft: aircraft_instance_id } = await createOwner({ location_icao: 'RKPC' });
      const { data, refusal } = await ask('POST /v1/operations/relocate', { aircraft_instance_id, to_icao, kind });
      expect(refusal ?? data?.relocation.cost).toBe(expected);
    },
  );
});

test('the player can build a light aircraft from four blueprints and 10,000 dollars', async () => {
  const { call, ask, change } = await createTestCompany(gameServer);
  const craft = { craft_type: 'C172', location_icao: null };
  expect((await ask('POST /v1/operations/craft', craft)).refusal).toBe('ITEM_NOT_OWNED');
  change(({ game, time }) => {
    for (const part of ['ENGINE', 'PROP', 'BODY', 'GEAR']) {
      game.inventory.push({ item_id: `ITM_BP_C172_${part}`, quantity: 1, acquired_at: time });
    }
  });
  const { aircraft, economy, inventory } = await call('POST /v1/operations/craft', craft);
  expect(aircraft).toMatchObject({ aircraft_type_id: 'SP002', location_icao: 'RKSI', hub_visited_ever: 1 });
  expect([economy.balance, inventory]).toEqual([990_000, []]);
  const grade = (word: 'SR' | 'SSR') =>
    ask('POST /v1/operations/craft/grade', { instance_id: aircraft.instance_id, grade: word });
  expect((await grade('SR')).data?.craft_grade).toBe('SR');
  expect((await grade('SSR')).refusal).toBe('ALREADY_GRADED');
});
