import { afterEach, describe, expect, test } from 'vitest';
import { getItemBuyPrice, getSellPrice } from '../../rules/market/itemShop.ts';
import type { ServerRequest } from '../../rules/records/server/calls.ts';
import type { Turn } from '../endpoint.ts';
import { addItems } from '../inventory.ts';
import { createTestCompany, employ } from '../testCompany.ts';
import { startTestSandbox } from '../testSandbox.ts';

const sandbox = await startTestSandbox();
const { switches } = sandbox;
afterEach(() => switches.clock({ reset: true }));

/** Of the type CTLS, which may land anywhere. */
const wish = { aircraft_type_id: 'SP001', pickup_icao: 'RKSI', registration: 'HL1', discount_item_id: null };
type Purchase = ServerRequest<'POST /v1/aircraft/purchase'>;

describe('a new aircraft', () => {
  test('is handed over at the hub, where the mechanics learn from it', async () => {
    const { call } = await createTestCompany(sandbox, (turn) => {
      employ(turn, 'MEC001', { status: 'ASSIGNED', assigned_icao: 'RKSI' });
      employ(turn, 'MEC002', { status: 'UNASSIGNED' });
    });
    const { aircraft, economy, mechanics } = await call('POST /v1/aircraft/purchase', wish);
    expect(economy.balance).toBe(975_000);
    expect(aircraft).toMatchObject({
      location_icao: 'RKSI',
      transit_to_icao: null,
      remaining_life_hours: 250,
      reg_country: 'KR',
    });
    expect(mechanics).toMatchObject([{ current_xp: 11 }]);
  });

  test('comes from another airport by itself', async () => {
    const { call } = await createTestCompany(sandbox);
    const bought = await call('POST /v1/aircraft/purchase', { ...wish, pickup_icao: 'RKPC' });
    expect(bought.aircraft).toMatchObject({ location_icao: 'RKPC', transit_to_icao: 'RKSI', transit_cause: 'DELIVERY_COMPLETE' });
    // 238 miles at 115 knots, five times as fast.
    const seconds = (Date.parse(bought.aircraft.transit_arrives_at ?? '') - Date.now()) / 1000;
    expect(seconds).toBeGreaterThan(1470);
    expect(seconds).toBeLessThan(1490);
  });

  const coupons = (turn: Turn) => addItems(turn, ['ITM_DISC_SINGLE_PISTON_A', 'ITM_FUEL_A']);
  test.each<[string, (turn: Turn) => void, Partial<Purchase>, string | number]>([
    ['with a coupon', coupons, { discount_item_id: 'ITM_DISC_SINGLE_PISTON_A' }, 22_500],
    ['with a coupon for fuel', coupons, { discount_item_id: 'ITM_FUEL_A' }, 'ITEM_NOT_USABLE'],
    [
      "with another category's coupon",
      (turn) => {
        coupons(turn);
        turn.game.company.pilot_rating_index = 1;
      },
      { aircraft_type_id: 'MP001', discount_item_id: 'ITM_DISC_SINGLE_PISTON_A' },
      'ITEM_NOT_USABLE',
    ],
    ['with a coupon that nobody has', () => undefined, { discount_item_id: 'ITM_DISC_SINGLE_PISTON_S' }, 'ITEM_NOT_OWNED'],
    ['that the player may not fly', () => undefined, { aircraft_type_id: 'MP001' }, 'PLAYER_RATING_REQUIRED'],
    ['that cannot land at the hub', () => undefined, { aircraft_type_id: 'SP002' }, 'HUB_AIRPORT_INCOMPATIBLE'],
    ['that is not for sale', () => undefined, { aircraft_type_id: 'ML001' }, 'UNKNOWN_TYPE'],
    ['for too little money', (turn) => void turn.book(-975_001, 'GRANT'), {}, 'INSUFFICIENT_FUNDS'],
    [
      'with a coupon, for too little money',
      (turn) => {
        coupons(turn);
        turn.book(-977_501, 'GRANT');
      },
      { discount_item_id: 'ITM_DISC_SINGLE_PISTON_A' },
      'INSUFFICIENT_FUNDS',
    ],
    ['for a full hangar', fillHangar, {}, 'HANGAR_FULL'],
  ])('%s', async (_, prepare, changes, expected) => {
    const { call, ask } = await createTestCompany(sandbox, prepare);
    const before = await call('GET /v1/company', {});
    const { data, refusal } = await ask('POST /v1/aircraft/purchase', { ...wish, ...changes });
    expect(refusal ?? data?.purchase.price).toBe(expected);
    if (refusal) expect(await call('GET /v1/company', {})).toEqual(before);
    else expect(data?.inventory?.map(({ item_id }) => item_id)).toEqual(['ITM_FUEL_A']);
  });

  test('can be leased by the week', async () => {
    const { call } = await createTestCompany(sandbox);
    const { lease, economy, aircraft } = await call('POST /v1/aircraft/lease', wish);
    expect(economy.balance).toBe(1_000_000 - lease.weekly_fee);
    expect(aircraft.lease).toEqual({ ...lease, renewal_pending: false });
  });
});

function fillHangar({ game }: Turn): void {
  const [aircraft] = game.aircraft;
  for (let more = 0; aircraft && more < 20; more += 1) game.aircraft.push({ ...aircraft, instance_id: `copy ${more}` });
}

describe('a used aircraft', () => {
  const used = { ...wish, pickup_icao: 'RKPC', destination_icao: 'RKSI', reg_country: 'KR', life_ratio: 0.6 };
  test('costs the share of its life and the way to the hub', async () => {
    const { call } = await createTestCompany(sandbox);
    const { aircraft, breakdown, economy } = await call('POST /v1/market/used/purchase', used);
    expect(breakdown.aircraft_price).toBe(15_000);
    expect(breakdown.total).toBeGreaterThan(15_000);
    expect(economy.balance).toBe(1_000_000 - breakdown.total);
    expect(aircraft).toMatchObject({ remaining_life_hours: 150, max_life_hours: 250, hobbs_hours: 100, transit_to_icao: 'RKSI' });
  });

  test.each<[string, Partial<typeof used>, string]>([
    ['nearly for nothing', { life_ratio: 0.01 }, 'LISTING_NOT_FOUND'],
    ['as good as new', { life_ratio: 0.61 }, 'LISTING_NOT_FOUND'],
    ['from Antarctica', { pickup_icao: 'AQBC' }, 'LISTING_NOT_FOUND'],
    ['to another place than the hub', { destination_icao: 'RKSS' }, 'INVALID_DESTINATION'],
  ])('is not sold %s', async (_, changes, code) => {
    const { ask } = await createTestCompany(sandbox);
    expect((await ask('POST /v1/market/used/purchase', { ...used, ...changes })).refusal).toBe(code);
  });
});

describe('the shop of an airport', () => {
  test('has twelve kinds of items a day, and no more than it shows', async () => {
    const { call, ask } = await createTestCompany(sandbox);
    const { items } = await call('GET /v1/shop', { icao: 'RKSI' });
    expect(items).toHaveLength(12);
    expect(new Set(items.map(({ item_id }) => item_id)).size).toBe(12);
    expect(await call('GET /v1/shop', { icao: 'RKSI' })).toEqual({ items });
    const [{ item_id, quantity, price } = { item_id: '', quantity: 0, price: 0 }] = items;
    const buy = (icao: string) => ask('POST /v1/shop/buy', { icao, item_id });
    for (let left = quantity - 1; left >= 0; left -= 1) {
      const { data } = await buy('RKSI');
      expect(data?.economy.balance).toBe(1_000_000 - (quantity - left) * price);
      expect(data?.shop.items[0]?.quantity).toBe(left);
    }
    expect((await buy('RKSI')).refusal).toBe('OUT_OF_STOCK');
    expect((await buy('RKPC')).refusal).toBe('WRONG_LOCATION');
    const soldOut = await call('GET /v1/shop', { icao: 'RKSI' });
    switches.clock({ advance_sec: 86_400 });
    expect(await call('GET /v1/shop', { icao: 'RKSI' })).not.toEqual(soldOut);
  });

  test('has nothing that nobody could use or sell', async () => {
    const { call, change } = await createTestCompany(sandbox);
    const unsellable = change(({ reference }) => reference.items.getAll().filter((item) => getSellPrice(item) === 0));
    const airports = ['RKSI', 'RJTT', 'EGLL', 'KJFK', 'SBGR', 'YSSY', 'FACT', 'OMDB', 'RKPU', 'LFPG', 'RKSS', 'RKPC'];
    const shops = await Promise.all(airports.map((icao) => call('GET /v1/shop', { icao })));
    const sold = new Set(shops.flatMap(({ items }) => items.map(({ item_id }) => item_id)));
    expect(unsellable.filter(({ item_id }) => sold.has(item_id))).toEqual([]);
  });

  test('never pays more for an item than any shop asks', async () => {
    const { change } = await createTestCompany(sandbox);
    const items = change(({ reference }) => reference.items.getAll());
    expect(items.filter((item) => getSellPrice(item) >= getItemBuyPrice(item))).toEqual([]);
  });

  test('takes what the player has', async () => {
    const { call, ask } = await createTestCompany(sandbox, (turn) =>
      addItems(turn, ['ITM_FUEL_A', 'ITM_FUEL_A', 'ITM_FUEL_C', 'ITM_XP_BOOST_S']),
    );
    expect((await ask('POST /v1/inventory/sell', { item_id: 'ITM_FUEL_A', quantity: 3 })).refusal).toBe('ITEM_NOT_OWNED');
    const sold = await call('POST /v1/inventory/sell', { item_id: 'ITM_FUEL_A', quantity: 1 });
    expect(sold).toMatchObject({ sale: { total: 1500 }, economy: { balance: 1_001_500 } });
    const all = await call('POST /v1/inventory/sell-all', { item_ids: ['ITM_FUEL_A', 'ITM_FUEL_C', 'ITM_FUEL_C'] });
    expect(all).toMatchObject({ sale: { total: 1700 }, economy: { balance: 1_003_200 } });
    expect(all.inventory.map(({ item_id }) => item_id)).toEqual(['ITM_XP_BOOST_S']);
  });
});
