import { afterEach, describe, expect, test } from 'vitest';
import { getItemBuyPrice, getSellPrice } from '../../rules/market/itemShop.ts';
import type { ServerRequest } from '../../rules/records/server/calls.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { addItems } from '../inventory.ts';
import { createTestCompany, employ } from '../testCompany.ts';
import { startTestGameServer } from '../testGameServer.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
afterEach(() => switches.clock({ reset: true }));

/** The request to buy a CTLS, an aircraft that can land at any airport. */
const wish = { aircraft_type_id: 'SP001', pickup_icao: 'RKSI', registration: 'HL1', discount_item_id: null };
type Purchase = ServerRequest<'POST /v1/aircraft/purchase'>;

describe('the player can buy or lease a new aircraft', () => {
  test('mechanics at the hub gain experience when a new aircraft is delivered there', async () => {
    const { call } = await createTestCompany(gameServer, (context) => {
      employ(context, 'MEC001', { status: 'ASSIGNED', assigned_icao: 'RKSI' });
      employ(context, 'MEC002', { status: 'UNASSIGNED' });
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

  test('a new aircraft that is handed over at another airport flies to the hub by itself', async () => {
    const { call } = await createTestCompany(gameServer);
    const bought = await call('POST /v1/aircraft/purchase', { ...wish, pickup_icao: 'RKPC' });
    expect(bought.aircraft).toMatchObject({ location_icao: 'RKPC', transit_to_icao: 'RKSI', transit_cause: 'DELIVERY_COMPLETE' });
    // 238 nautical miles at 115 knots take 7450 seconds. A delivery takes a fifth of that, which is 1490 seconds.
    const seconds = (Date.parse(bought.aircraft.transit_arrives_at ?? '') - Date.now()) / 1000;
    expect(seconds).toBeGreaterThan(1470);
    expect(seconds).toBeLessThan(1490);
  });

  const coupons = (context: EndpointContext) => addItems(context, ['ITM_DISC_SINGLE_PISTON_A', 'ITM_FUEL_A']);
  test.each<[string, (context: EndpointContext) => void, Partial<Purchase>, string | number]>([
    ['costs less with a coupon', coupons, { discount_item_id: 'ITM_DISC_SINGLE_PISTON_A' }, 22_500],
    ['is refused with a coupon for fuel', coupons, { discount_item_id: 'ITM_FUEL_A' }, 'ITEM_NOT_USABLE'],
    [
      'is refused with the coupon of another category',
      (context) => {
        coupons(context);
        context.game.company.pilot_rating_index = 1;
      },
      { aircraft_type_id: 'MP001', discount_item_id: 'ITM_DISC_SINGLE_PISTON_A' },
      'ITEM_NOT_USABLE',
    ],
    [
      "is refused with a coupon that the player doesn't have",
      () => undefined,
      { discount_item_id: 'ITM_DISC_SINGLE_PISTON_S' },
      'ITEM_NOT_OWNED',
    ],
    [
      'is refused without the rating to fly the aircraft',
      () => undefined,
      { aircraft_type_id: 'MP001' },
      'PLAYER_RATING_REQUIRED',
    ],
    [
      "is refused when the aircraft can't land at the hub",
      () => undefined,
      { aircraft_type_id: 'SP002' },
      'HUB_AIRPORT_INCOMPATIBLE',
    ],
    ["is refused when the aircraft isn't for sale", () => undefined, { aircraft_type_id: 'ML001' }, 'UNKNOWN_TYPE'],
    [
      'is refused when the company has too little money',
      (context) => void context.book(-975_001, 'GRANT'),
      {},
      'INSUFFICIENT_FUNDS',
    ],
    [
      'is refused when the company has too little money even with a coupon',
      (context) => {
        coupons(context);
        context.book(-977_501, 'GRANT');
      },
      { discount_item_id: 'ITM_DISC_SINGLE_PISTON_A' },
      'INSUFFICIENT_FUNDS',
    ],
    ['is refused when the hangar is full', fillHangar, {}, 'HANGAR_FULL'],
  ])(
    'buying a new aircraft requires a pilot rating, a suitable hub, hangar space and money (result: the purchase %s)',
    async (_, prepare, changes, expected) => {
      const { call, ask } = await createTestCompany(gameServer, prepare);
      const before = await call('GET /v1/company', {});
      const { data, refusal } = await ask('POST /v1/aircraft/purchase', { ...wish, ...changes });
      expect(refusal ?? data?.purchase.price).toBe(expected);
      if (refusal) expect(await call('GET /v1/company', {})).toEqual(before);
      else expect(data?.inventory?.map(({ item_id }) => item_id)).toEqual(['ITM_FUEL_A']);
    },
  );

  test('a new aircraft can be leased by the week', async () => {
    const { call } = await createTestCompany(gameServer);
    const { lease, economy, aircraft } = await call('POST /v1/aircraft/lease', wish);
    expect(economy.balance).toBe(1_000_000 - lease.weekly_fee);
    expect(aircraft.lease).toEqual({ ...lease, renewal_pending: false });
  });
});

function fillHangar({ game }: EndpointContext): void {
  const [aircraft] = game.aircraft;
  for (let more = 0; aircraft && more < 20; more += 1) game.aircraft.push({ ...aircraft, instance_id: `copy ${more}` });
}

describe('the player can buy a used aircraft', () => {
  const used = { ...wish, pickup_icao: 'RKPC', destination_icao: 'RKSI', reg_country: 'KR', life_ratio: 0.6 };
  test('the price of a used aircraft depends on its remaining life, and its delivery costs extra', async () => {
    const { call } = await createTestCompany(gameServer);
    const { aircraft, breakdown, economy } = await call('POST /v1/market/used/purchase', used);
    expect(breakdown.aircraft_price).toBe(15_000);
    expect(breakdown.total).toBeGreaterThan(15_000);
    expect(economy.balance).toBe(1_000_000 - breakdown.total);
    expect(aircraft).toMatchObject({ remaining_life_hours: 150, max_life_hours: 250, hobbs_hours: 100, transit_to_icao: 'RKSI' });
  });

  test.each<[string, Partial<typeof used>, string]>([
    ['with hardly any life left', { life_ratio: 0.01 }, 'LISTING_NOT_FOUND'],
    ['with more life left than any used aircraft has', { life_ratio: 0.61 }, 'LISTING_NOT_FOUND'],
    ['from Antarctica', { pickup_icao: 'AQBC' }, 'LISTING_NOT_FOUND'],
    ['for delivery to another airport than the hub', { destination_icao: 'RKSS' }, 'INVALID_DESTINATION'],
  ])("the player can't buy a used aircraft %s", async (_, changes, code) => {
    const { ask } = await createTestCompany(gameServer);
    expect((await ask('POST /v1/market/used/purchase', { ...used, ...changes })).refusal).toBe(code);
  });
});

describe('airports have shops that sell and buy items', () => {
  test('a shop offers twelve kinds of items each day, and sells no more of each than it has in stock', async () => {
    const { call, ask } = await createTestCompany(gameServer);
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

  test('a shop offers only items that the player could sell back', async () => {
    const { call, change } = await createTestCompany(gameServer);
    const unsellable = change(({ reference }) => reference.items.getAll().filter((item) => getSellPrice(item) === 0));
    const airports = ['RKSI', 'RJTT', 'EGLL', 'KJFK', 'SBGR', 'YSSY', 'FACT', 'OMDB', 'RKPU', 'LFPG', 'RKSS', 'RKPC'];
    const shops = await Promise.all(airports.map((icao) => call('GET /v1/shop', { icao })));
    const sold = new Set(shops.flatMap(({ items }) => items.map(({ item_id }) => item_id)));
    expect(unsellable.filter(({ item_id }) => sold.has(item_id))).toEqual([]);
  });

  test("the player can't make money by buying an item in one shop and selling it in another", async () => {
    const { change } = await createTestCompany(gameServer);
    const items = change(({ reference }) => reference.items.getAll());
    expect(items.filter((item) => getSellPrice(item) >= getItemBuyPrice(item))).toEqual([]);
  });

  test('a shop buys items from the player, but no more than the player has', async () => {
    const { call, ask } = await createTestCompany(gameServer, (context) =>
      addItems(context, ['ITM_FUEL_A', 'ITM_FUEL_A', 'ITM_FUEL_C', 'ITM_XP_BOOST_S']),
    );
    expect((await ask('POST /v1/inventory/sell', { item_id: 'ITM_FUEL_A', quantity: 3 })).refusal).toBe('ITEM_NOT_OWNED');
    const sold = await call('POST /v1/inventory/sell', { item_id: 'ITM_FUEL_A', quantity: 1 });
    expect(sold).toMatchObject({ sale: { total: 1500 }, economy: { balance: 1_001_500 } });
    const all = await call('POST /v1/inventory/sell-all', { item_ids: ['ITM_FUEL_A', 'ITM_FUEL_C', 'ITM_FUEL_C'] });
    expect(all).toMatchObject({ sale: { total: 1700 }, economy: { balance: 1_003_200 } });
    expect(all.inventory.map(({ item_id }) => item_id)).toEqual(['ITM_XP_BOOST_S']);
  });
});
