import { randomUUID } from 'node:crypto';
import { isDeepStrictEqual } from 'node:util';
import { afterEach, describe, expect, test } from 'vitest';
import { buildSpentCoupons, missionCouponNames, missionCoupons } from '../../rules/records/missionCoupons.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { createLease } from '../fleet/leases.ts';
import { addItems } from '../inventory.ts';
import { refuseIfMissing } from '../refusals.ts';
import { createTestCompany } from '../testCompany.ts';
import { acceptOffer, incheonToGimpoProposal, landFlight } from '../testFlightRequests.ts';
import { startTestGameServer } from '../testGameServer.ts';
import { previewFlightPay } from '../testPreviews.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;

// Sets the clock to the beginning of a half hour, so that two flights in a row have the same weather.
const resetClock = () => switches.clock({ reset: true, advance_sec: 1801 - ((Date.now() / 1000) % 1800) });
resetClock();
afterEach(() => {
  switches.maintenance({ withdraw: true });
  resetClock();
});
const DAY_SEC = 86_400;

const giveCoupons = ({ game, time }: EndpointContext) => {
  for (const item_id of ['ITM_FUEL_A', 'ITM_XP_BOOST_A']) game.inventory.push({ item_id, quantity: 2, acquired_at: time });
};
const leaseFleet = ({ game, now }: EndpointContext) => {
  for (const aircraft of game.aircraft) aircraft.lease = createLease(now, 9000);
};

/** A flight to Jeju, 238 nautical miles away. */
const proposal = { ...incheonToGimpoProposal, arr_icao: 'RKPC', route: { ...incheonToGimpoProposal.route, distance_nm: 238 } };

/** Creates a company that has accepted the flight to Jeju. */
const createPilot = async (prepare?: (context: EndpointContext) => void) => {
  const company = await createTestCompany(gameServer, prepare);
  const offer_token = await acceptOffer(company, company.aircraft, proposal);
  return { ...company, mission: { offer_token, aircraft_instance_id: company.aircraft } };
};

describe('the player can use coupons for a mission', () => {
  const coupons = { fuel_item_id: 'ITM_FUEL_A', xp_item_id: 'ITM_XP_BOOST_A' };

  test("a coupon lowers a mission's fuel cost, and isn't spent twice if the client repeats its request", async () => {
    const plain = await createPilot();
    const { settlement: without } = await landFlight(plain, plain.mission.offer_token, plain.aircraft);
    const company = await createPilot(giveCoupons);
    const wish = { ...company.mission, ...coupons };
    const spent = await company.call('POST /v1/missions/consume-items', wish);
    expect(spent.inventory).toMatchObject([{ quantity: 1 }, { quantity: 1 }]);
    expect(await company.call('POST /v1/missions/consume-items', wish)).toEqual(spent);

    const { settlement } = await landFlight(company, wish.offer_token, company.aircraft);
    expect(settlement.fuel_cost).toBeCloseTo(without.fuel_cost * 0.8, -1);
    expect(settlement.xp_booster_bonus).toBe(Math.round(settlement.xp_base * 1.7) - settlement.xp_base);
  });

  test.each(missionCouponNames)(
    'a coupon changes the money or the experience that a flight brings, and the preview already shows the changed money (coupon: %s)',
    async (coupon) => {
      const { effect } = missionCoupons[coupon];
      const fly = async (isSpent: boolean) => {
        const { mission, aircraft, change, ...company } = await createPilot();
        const { offer_token } = mission;
        const { coupons, promised } = change((context) => {
          const item = refuseIfMissing(context.reference.items.getAll().find(({ effect_type }) => effect_type === effect));
          addItems(context, [item.item_id]);
          const spent = buildSpentCoupons((one) => (isSpent && one === coupon ? item.item_id : null));
          return { coupons: spent, promised: previewFlightPay(context, aircraft, 'RKSI', proposal, spent) };
        });
        await company.call('POST /v1/missions/consume-items', { offer_token, ...coupons });
        const { settlement } = await landFlight(company, offer_token, aircraft);
        const { fuel_cost, reward_after_premium, landing_fee, lighting_fee, xp_gained } = settlement;
        return { promised, money: [fuel_cost, reward_after_premium], rest: [landing_fee, lighting_fee, xp_gained] };
      };
      const [plain, spent] = [await fly(false), await fly(true)];
      const isChanged = (what: keyof typeof plain) => !isDeepStrictEqual(spent[what], plain[what]);
      expect(isChanged('money') || isChanged('rest')).toBe(true);
      expect(isChanged('promised')).toBe(isChanged('money'));
    },
  );

  test.each([
    ["that the player doesn't have", {}, 'ITEM_NOT_OWNED'],
    ['of the wrong kind', { fuel_item_id: 'ITM_XP_BOOST_A' }, 'ITEM_NOT_USABLE'],
  ])('the server refuses a coupon %s', async (_, changes, code) => {
    const { ask, mission } = await createPilot();
    expect((await ask('POST /v1/missions/consume-items', { ...mission, ...coupons, ...changes })).refusal).toBe(code);
  });
});

describe('a leased aircraft can fly missions', () => {
  test('an aircraft whose lease runs out during a mission goes back to its owner after the mission is paid', async () => {
    const { call, mission, change, ...company } = await createPilot((context) => {
      giveCoupons(context);
      leaseFleet(context);
    });
    const requestId = randomUUID();
    const wish = { ...mission, acceptance: true, fuel_item_id: 'ITM_FUEL_A' };
    const { acceptance, bound, inventory } = await call('POST /v1/missions/lease-bind', wish, requestId);
    expect({ bound, inventory }).toMatchObject({ bound: true, inventory: [{ quantity: 1 }, { quantity: 2 }] });
    expect(acceptance).toMatchObject({ request_id: requestId, fuel_item_id: 'ITM_FUEL_A', xp_item_id: null });
    const recovered = await call('POST /v1/missions/lease-bind', { ...mission, acceptance: true, legacy_recovery: true });
    expect(recovered.acceptance).toEqual(acceptance);

    change((context) => context.book(-1_000_000, 'GRANT'));
    switches.clock({ advance_sec: 11 * DAY_SEC });
    await landFlight({ call, ...company }, mission.offer_token, company.aircraft);
    const paid = await call('POST /v1/missions/complete', mission);
    expect(paid).toMatchObject({
      lease_returned: true,
      lease_returned_instance_id: company.aircraft,
      lease_return_required_fee: 9000,
      aircraft: [{ status: 'SOLD' }],
      movement: { aircraft: [], user: { current_airport_icao: 'RKPC' } },
    });
    expect(await call('POST /v1/missions/lease-bind', mission)).toMatchObject({ bound: false, terminal: 'COLLECTED' });
  });

  test.each([
    ['after its lease has run out', 8 * DAY_SEC, false, 'LEASE_EXPIRED'],
    ['after it was returned', 0, true, 'LEASE_RETURNED'],
  ])("a leased aircraft can't be used for a mission %s", async (_, advance_sec, isReturned, reason) => {
    const { call, ask, mission, aircraft: instance_id } = await createPilot(leaseFleet);
    if (isReturned) await call('POST /v1/aircraft/return-lease', { instance_id });
    switches.clock({ advance_sec });
    const { refusal, details } = await ask('POST /v1/missions/lease-bind', mission);
    expect([refusal, details]).toEqual(['LEASE_START_BLOCKED', expect.objectContaining({ reason })]);
  });

  test('if the player gives up a mission before the landing, its leased aircraft is no longer reserved', async () => {
    const company = await createPilot(leaseFleet);
    const { call, ask, mission } = company;
    await call('POST /v1/missions/lease-bind', mission);
    const abandon = () => call('POST /v1/missions/lease-abandon', mission);
    expect(await abandon()).toMatchObject({ returned: true, economy: { reputation: 19 } });
    expect(await abandon()).toMatchObject({ returned: false, economy: { reputation: 19 } });
    expect(await call('POST /v1/missions/lease-bind', mission)).toMatchObject({ bound: false, terminal: 'CANCELLED' });

    const next = await createPilot(leaseFleet);
    await landFlight(next, next.mission.offer_token, next.aircraft);
    expect((await next.ask('POST /v1/missions/lease-abandon', next.mission)).refusal).toBe('OFFER_ALREADY_SETTLED');
    expect(
      (await ask('POST /v1/missions/prepare-complete', { ...mission, captain_instance_id: null, copilot_instance_id: null }))
        .refusal,
    ).toBe('INVALID_OFFER');
  });
});

test("a flight that crashes isn't paid, and costs reputation only once even if the client reports the crash twice", async () => {
  const company = await createPilot();
  const { call, ask, mission, aircraft } = company;
  await landFlight(company, mission.offer_token, aircraft);
  const crash = { failure_reason: 'CRASH', reputation_delta: -7, economy: { reputation: 13 } };
  expect(await call('POST /v1/missions/fail', mission)).toMatchObject(crash);
  expect(await call('POST /v1/missions/fail', mission)).toMatchObject({ reputation_delta: 0, economy: { reputation: 13 } });
  expect((await ask('POST /v1/missions/complete', mission)).refusal).toBe('NO_SESSION');
});

describe("when the server shuts down, it settles the players' missions", () => {
  const jeju = { lat: 33.51, lon: 126.49 };
  const settle = async (company: Awaited<ReturnType<typeof createPilot>>, position: typeof jeju | null, revision: number) =>
    company.ask('POST /v1/missions/maintenance-complete', {
      ...company.mission,
      captain_instance_id: null,
      copilot_instance_id: null,
      xp_elapsed_sec: 1800,
      revision,
      position,
    });
  const announce = async ({ ask }: Awaited<ReturnType<typeof createPilot>>) => {
    switches.maintenance({ in_minutes: 5 });
    return (await ask('GET /v1/company', {})).maintenance?.revision ?? 0;
  };

  test.each([
    ['before the take-off', null, 0, 'RKSI'],
    ['after a third of the way', { lat: 36.14, lon: 126.44 }, 1 / 3, 'RKSI'],
    ['just before the landing', jeju, 1, 'RKPC'],
  ])(
    'when the server shuts down, a flight is paid for the part of the way that was flown (moment: %s)',
    async (_, position, share, place) => {
      const full = await createPilot();
      const { settlement: whole } = await landFlight(full, full.mission.offer_token, full.aircraft);
      const company = await createPilot();
      const revision = await announce(company);
      switches.clock({ advance_sec: 400 });
      const { data } = await settle(company, position, revision);
      expect(data?.settlement.maintenance?.progress_ratio).toBeCloseTo(share, 1);
      const { progress_ratio = 0 } = data?.settlement.maintenance ?? {};
      expect(data?.settlement.reward_after_premium).toBeCloseTo(whole.reward_after_premium * progress_ratio, -2);
      expect(data?.aircraft).toMatchObject([{ location_icao: place }]);
      expect(data?.movement === null).toBe(place === 'RKSI');
      expect((await settle(company, position, revision)).data?.settlement).toEqual(data?.settlement);
    },
  );

  test('when the server shuts down before the take-off, the player gets back the coupons', async () => {
    const company = await createPilot(giveCoupons);
    const wish = { ...company.mission, fuel_item_id: 'ITM_FUEL_A', xp_item_id: 'ITM_XP_BOOST_A' };
    await company.call('POST /v1/missions/consume-items', wish);
    const revision = await announce(company);
    await settle(company, null, revision);
    expect((await settle(company, null, revision)).data?.inventory).toMatchObject([{ quantity: 2 }, { quantity: 2 }]);
  });

  test("when the server shuts down, a landed flight is paid in full, even if the player hasn't collected the pay yet", async () => {
    const company = await createPilot();
    const { settlement } = await landFlight(company, company.mission.offer_token, company.aircraft);
    const { data } = await settle(company, null, await announce(company));
    expect(data?.settlement.net_earned).toBe(settlement.net_earned);
  });

  test("when the server shuts down, a mission that the player has given up isn't paid", async () => {
    const company = await createPilot(leaseFleet);
    await company.call('POST /v1/missions/lease-abandon', company.mission);
    const { data } = await settle(company, jeju, await announce(company));
    expect(data).toMatchObject({ economy: { balance: 1_000_000, xp: 0, reputation: 19 }, movement: null });
    expect(data?.settlement).toMatchObject({ net_earned: 0, maintenance: { progress_ratio: 0 } });
  });

  test('if a planned shutdown is called off, the server refuses to pay an unfinished flight early', async () => {
    const company = await createPilot();
    const revision = await announce(company);
    switches.maintenance({ withdraw: true });
    const { status, details } = await settle(company, jeju, revision);
    expect([status, details]).toEqual([400, 'MAINTENANCE_SETTLEMENT_NOT_OPEN']);
  });
});
