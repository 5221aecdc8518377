import { afterEach, describe, expect, test } from 'vitest';
import type { ServerRequest } from '../../rules/records/server/calls.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { addItems } from '../inventory.ts';
import type { Aircraft } from '../playerGameState.ts';
import { createTestCompany, employ } from '../testCompany.ts';
import { acceptOffer, landFlight } from '../testFlightRequests.ts';
import { startTestGameServer } from '../testGameServer.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
afterEach(() => switches.clock({ reset: true }));

/** Creates a company whose aircraft has flown ten hours without maintenance. */
const createWorkshop = async (prepare: (context: EndpointContext) => void = () => undefined, changes: Partial<Aircraft> = {}) => {
  const company = await createTestCompany(gameServer, (context) => {
    for (const one of context.game.aircraft) Object.assign(one, { hobbs_hours: 10, ...changes });
    prepare(context);
  });
  const start = (wish: Partial<ServerRequest<'POST /v1/maintenance/start'>> = {}) =>
    company.ask('POST /v1/maintenance/start', {
      aircraft_instance_id: company.aircraft,
      cost_item_id: null,
      time_item_id: null,
      ...wish,
    });
  return { ...company, start };
};

/**
 * Hires a mechanic of the best grade. Her skills make maintenance cheaper, lengthen an aircraft's life, and sometimes finish the
 * work at once.
 */
const hireMechanic = (context: EndpointContext) => employ(context, 'MEC001', { status: 'ASSIGNED', assigned_icao: 'RKSI' });

test('maintenance has the price and the duration that the hangar shows, and can be completed only once', async () => {
  const { call, ask, start } = await createWorkshop();
  const { data } = await start();
  expect(data).toMatchObject({
    economy: { balance: 999_100 },
    aircraft: { maintenance_status: 'IN_MAINTENANCE' },
    session: { cost: 900, duration_sec: 600, instant: false, due: false },
    quote: { cost: 900, durationSec: 600, mechanicEffects: [], instantChance: 0 },
  });
  expect((await start()).refusal).toBe('AIRCRAFT_NOT_AVAILABLE');
  const session_id = data?.session.session_id ?? '';
  switches.clock({ advance_sec: 580 });
  expect((await ask('POST /v1/maintenance/complete', { session_id })).refusal).toBe('NOT_YET');
  switches.clock({ advance_sec: 10 });
  expect((await call('GET /v1/state/sync', {})).maintenance).toMatchObject([{ session_id, due: true }]);
  const done = await call('POST /v1/maintenance/complete', { session_id });
  expect(done.aircraft).toMatchObject({ maintenance_status: 'NONE', last_maintenance_hobbs: 10, max_life_hours: 250 });
  expect(done).toMatchObject({ mechanics: [], life_extended_hours: 0 });
  expect((await ask('POST /v1/maintenance/complete', { session_id })).refusal).toBe('SESSION_NOT_ACTIVE');
  expect((await start()).refusal).toBe('MAINTENANCE_NOT_NEEDED');
});

test('the hours of a flight that lands during maintenance count towards the next maintenance', async () => {
  const { start, ...company } = await createWorkshop();
  const token = await acceptOffer(company, company.aircraft);
  const { data } = await start();
  await landFlight(company, token, company.aircraft);
  switches.clock({ advance_sec: 600 });
  await company.call('POST /v1/missions/complete', { offer_token: token });
  const { aircraft } = await company.call('POST /v1/maintenance/complete', { session_id: data?.session.session_id ?? '' });
  expect(aircraft).toMatchObject({ hobbs_hours: expect.closeTo(10.55, 1), last_maintenance_hobbs: 10 });

  company.change(({ game }) => {
    for (const one of game.aircraft) Object.assign(one, { location_icao: 'RKSI', hobbs_hours: 20 });
    game.company.current_airport_icao = 'RKSI';
  });
  await landFlight(company, await acceptOffer(company, company.aircraft), company.aircraft);
  expect((await start()).refusal).toBe('AIRCRAFT_NOT_AVAILABLE');
});

test("mechanics at the hub make maintenance cheaper, and lengthen an aircraft's life by up to a fifth", async () => {
  const { call, change, start } = await createWorkshop(hireMechanic, { max_life_hours: 299.5 });
  const { data } = await start();
  const { cost = 0, baseCost, durationSec = 0, baseDurationSec, mechanicEffects = [], instantChance } = data?.quote ?? {};
  // The mechanic saves 35 % by her grade, and 15 % and 20 % by two of her skills.
  expect([cost, baseCost, instantChance]).toEqual([Math.floor(900 * 0.65 * 0.85 * 0.8), 900, 0.2]);
  expect(mechanicEffects.map(({ source }) => source)).toEqual(['GRADE', 'M01', 'M08', 'M0P']);
  expect(cost + mechanicEffects.reduce((sum, { costSaved }) => sum + costSaved, 0)).toBe(baseCost);
  expect(durationSec + mechanicEffects.reduce((sum, { timeSavedSec }) => sum + timeSavedSec, 0)).toBe(baseDurationSec);

  switches.clock({ advance_sec: 600 });
  const done = await call('POST /v1/maintenance/complete', { session_id: data?.session.session_id ?? '' });
  expect(done).toMatchObject({ life_extended_hours: 0.5, life_extended_to: 300, aircraft: { remaining_life_hours: 250.5 } });
  expect(done.mechanics).toMatchObject([{ xp_gained: done.mechanics[0]?.current_xp }]);

  // Mechanics only help at the hub.
  change(({ game }) => {
    for (const one of game.aircraft) Object.assign(one, { hobbs_hours: 20, location_icao: 'RKPC' });
  });
  expect((await start()).data?.quote.cost).toBe(900);
});

test('if a mechanic finishes the work at once, the player keeps the coupon for faster work', async () => {
  const { change, start } = await createWorkshop((context) => {
    hireMechanic(context);
    addItems(context, ['ITM_MAINT_TIME_S']);
    for (const { instance_id, hobbs_hours } of context.game.aircraft)
      context.recordStore('instant maintenance').put(instance_id, { hobbs_hours, luck: 0 });
  });
  const { data } = await start({ time_item_id: 'ITM_MAINT_TIME_S' });
  expect(data?.session).toMatchObject({ instant: true, duration_sec: data?.quote.durationBeforeCouponSec });
  expect(change(({ game }) => game.inventory)).toMatchObject([{ item_id: 'ITM_MAINT_TIME_S', quantity: 1 }]);
});

describe('the player can call off maintenance', () => {
  test('a player who calls off maintenance gets back the money and the coupons', async () => {
    const coupons = ['ITM_MAINT_COST_S', 'ITM_MAINT_TIME_S'];
    const { call, start } = await createWorkshop((context) => addItems(context, coupons));
    const [cost_item_id = '', time_item_id = ''] = coupons;
    expect((await start({ cost_item_id: time_item_id })).refusal).toBe('ITEM_NOT_USABLE');
    const { data } = await start({ cost_item_id, time_item_id });
    expect(data).toMatchObject({ session: { cost: 585, duration_sec: 360 }, inventory: [] });
    const off = await call('POST /v1/maintenance/cancel', { session_id: data?.session.session_id ?? '' });
    expect(off).toMatchObject({ refund: 585, economy: { balance: 1_000_000 }, aircraft: { maintenance_status: 'NONE' } });
    expect(off.inventory?.map(({ item_id }) => item_id)).toEqual(coupons);
  });

  test('maintenance that is called off or refused gets no new chance of finishing instantly', async () => {
    const { call, start } = await createWorkshop(hireMechanic);
    for (let attempt = 0; attempt < 30; attempt += 1) {
      expect((await start({ time_item_id: 'ITM_MAINT_TIME_S' })).refusal).toBe('ITEM_NOT_OWNED');
    }
    const outcomes = new Set<boolean | undefined>();
    for (let attempt = 0; attempt < 30; attempt += 1) {
      const { data } = await start();
      outcomes.add(data?.session.instant);
      await call('POST /v1/maintenance/cancel', { session_id: data?.session.session_id ?? '' });
    }
    expect(outcomes.size).toBe(1);
  });
});
