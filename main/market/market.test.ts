import { afterEach, expect, test } from 'vitest';
import { createLease } from '../../gameServer/fleet/leases.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { openTestCompany } from '../sync/testSaveWithServer.ts';
import { shortenPauses } from '../testClock.ts';
import { createMarketHandlers } from './handlers.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
afterEach(() => {
  switches.calm({});
  switches.clock({ reset: true });
});

/** Opens a company at Incheon with enough money for anything. */
const openMarket = async () => {
  const company = await openTestCompany(gameServer, (turn) => {
    turn.book(100_000_000, 'GRANT');
    Object.assign(turn.game.company, { pilot_rating_index: 4, office_level: 3 });
  });
  const { gameState: db, pushToWindow } = company;
  const shared = { ...company.shared, clock: { ...company.clock, after: shortenPauses(30) } };
  const { handlers, retrySenders } = createMarketHandlers({ ...company, shared });
  const { pendingQueue, requestJournal } = company;
  const readServer = async () => (await company.readServer()).state;
  return {
    ...company,
    db,
    handlers,
    retrySenders,
    pendingQueue,
    requestJournal,
    pushToWindow,
    readServer,
    /** Checks that save and server agree, and returns the company's fleet size, balance and items. */
    compare: async () => {
      const { saved, onServer } = await company.compare();
      expect(saved).toEqual(onServer);
      const { aircraft, economy, inventory } = await readServer();
      return { fleet: aircraft.filter(({ status }) => status === 'OWNED').length, balance: economy?.balance ?? 0, inventory };
    },
  };
};

const lose = async (path: string, ask: () => unknown): Promise<void> => {
  expect(await gameServer.loseAnswers(path, ask)).toMatchObject({ ok: false, code: 'NETWORK_ERROR' });
};

test.each([false, true])(
  'a purchase that is repeated after a lost answer adds only one aircraft (repeated in the same dialog: %s)',
  async (isSameDialog) => {
    const { handlers, compare, takeOver, requestJournal, db } = await openMarket();
    const before = await compare();
    const buy = (registration: string, discountItemId?: string) =>
      handlers['v1:aircraft-purchase']('SP001', { pickupIcao: 'RKSI', registration, discountItemId });
    await lose('/v1/aircraft/purchase', () => buy('HL1001'));
    const again = await buy('HL1002', 'ITM_CHOSEN_SINCE');
    expect(again).toMatchObject({ ok: true, replayed: true, data: { aircraft: { registration: 'HL1001' } } });
    const price = again.ok ? again.data.purchase.price : 0;
    expect(await compare()).toMatchObject({ fleet: before.fleet + 1, balance: before.balance - price });
    expect(db.prepare("SELECT count(*) FROM emails WHERE type = 'AIRCRAFT_ACQUIRED'").pluck().get()).toBe(1);

    // The save gets the aircraft before the player tries again. After that, a new registration means another purchase.
    await lose('/v1/aircraft/purchase', () => buy('HL1003'));
    await takeOver();
    // If the dialog is still open, it sends the same registration again. That must not buy another aircraft.
    if (isSameDialog) expect(await buy('HL1003')).toMatchObject({ ok: true, replayed: true });
    expect(await buy('HL1004')).toMatchObject({ ok: true, replayed: false, data: { aircraft: { registration: 'HL1004' } } });
    expect(await compare()).toMatchObject({ fleet: before.fleet + 3, balance: before.balance - 3 * price });
    expect(requestJournal.pending()).toEqual([]);
    expect(await buy('HL:1')).toMatchObject({ ok: false, code: 'INVALID_REQUEST' });
    // If the coupon has been spent, the purchase fails. The player must not be charged the full price instead.
    expect(await buy('HL1005', 'ITM_SPENT')).toMatchObject({ ok: false, code: 'CONFLICT' });
  },
);

test('a lease is paid once, can be renewed after its term, and ends when the aircraft is returned', async () => {
  const { handlers, compare, db, takeOver } = await openMarket();
  const before = await compare();
  const reserve = async (mark: unknown) => handlers['v1:reserve-aircraft-lease']('SP001', 'RKSI', mark);
  for (const mark of ['HL:1', 'HL'.repeat(500)]) await expect(reserve(mark)).rejects.toThrow('INVALID_LEASE_CONFIRMATION');
  const confirmation = await reserve('HL2001');
  expect(await reserve('HL2002')).toEqual(confirmation);
  const lease = () => handlers['v1:aircraft-lease']('SP001', { ...confirmation, pickupIcao: 'RKSI' });
  await lose('/v1/aircraft/lease', lease);
  const leased = await lease();
  if (!leased.ok) throw new Error(leased.code);
  const { aircraft, lease: terms } = leased.data;
  expect(await compare()).toMatchObject({ fleet: before.fleet + 1, balance: before.balance - terms.weekly_fee });
  expect(await lease()).toMatchObject({ ok: false, code: 'REQUEST_ALREADY_RESOLVED' });
  expect(await reserve('HL2003')).toMatchObject({ registration: 'HL2003' });

  switches.clock({ advance_sec: 7 * 86_400 });
  await takeOver();
  // A hired crew is about to take off with the aircraft. That must not prevent the renewal.
  db.prepare("UPDATE owned_aircraft SET ai_status = 'IDLE', dispatch_countdown_until = '2099-01-01T00:00:00Z'").run();
  const { balance } = await compare();
  const renew = () => handlers['v1:aircraft-renew-lease'](aircraft.instance_id, terms.lease_due_at);
  await lose('/v1/aircraft/renew-lease', renew);
  expect(await renew()).toMatchObject({ ok: true });
  expect(await compare()).toMatchObject({ balance: balance - terms.weekly_fee });
  const select = 'SELECT dispatch_countdown_until FROM owned_aircraft WHERE server_instance_id = ?';
  expect(db.prepare(select).pluck().get(aircraft.instance_id)).toBeNull();

  const giveBack = () => handlers['v1:aircraft-return-lease'](aircraft.instance_id);
  await lose('/v1/aircraft/return-lease', giveBack);
  expect(await giveBack()).toMatchObject({ ok: true });
  expect(await compare()).toMatchObject({ fleet: before.fleet });
});

test('when the server renews a lease by itself, the next call to the server adds the renewal to the ledger', async () => {
  const company = await openMarket();
  company.change(({ game, now }) => {
    for (const aircraft of game.aircraft) aircraft.lease = createLease(now, 5000);
  });
  await company.takeOver();
  switches.clock({ advance_sec: 11 * 86_400 });
  // The server renews the lease without a call from this player, for example when other players look at the map.
  company.change(() => undefined);
  await company.v1Caller.get('companyState');
  const ledger = company.flightLog.prepare('SELECT type, amount FROM transaction_log').all();
  expect(ledger).toEqual([{ type: 'AIRCRAFT_LEASE_RENEWAL', amount: -5000 }]);
});

test('an aircraft can be sold only once, and not while it moves, is in maintenance or flies a mission', async () => {
  const { handlers, compare, db, aircraft } = await openMarket();
  const before = await compare();
  const sell = () => handlers['v1:aircraft-sell'](aircraft);
  const set = (column: string, value: unknown) => db.prepare(`UPDATE owned_aircraft SET ${column} = ?`).run(value);
  set('transit_to_icao', 'RKSS');
  expect(await sell()).toMatchObject({ ok: false, code: 'HUB_RETURN_PENDING', retryable: true });
  set('transit_to_icao', null);
  set('ai_status', 'MAINTENANCE');
  expect(await sell()).toMatchObject({ ok: false, code: 'AIRCRAFT_IN_MAINTENANCE' });
  set('ai_status', 'IDLE');
  db.exec(`INSERT INTO ai_missions (pilot_hired_id, aircraft_own_id, aircraft_id, from_icao, to_icao, mission_type, distance_nm,
    reward, cruise_speed_kts, total_sec, started_at) SELECT 1, id, aircraft_id, 'RKSI', 'RKSS', 'PAX', 20, 0, 100, 600, '' FROM owned_aircraft`);
  expect(await sell()).toMatchObject({ ok: false, code: 'ACTIVE_AI_MISSION' });
  db.exec('DELETE FROM ai_missions');

  await lose('/v1/aircraft/sell', sell);
  const sold = await sell();
  expect(sold).toMatchObject({ ok: true });
  const price = sold.ok ? sold.data.sale.price : 0;
  expect(await compare()).toMatchObject({ fleet: before.fleet - 1, balance: before.balance + price });
});

test("a used aircraft is paid for only once, even if the server's first answers are lost", async () => {
  const { handlers, retrySenders, pendingQueue, pushToWindow, compare, db } = await openMarket();
  await handlers['market:init-used']();
  const before = await compare();
  const listings = await handlers['market:get-used-global']({ regionCode: 'KR' });
  // SP002 is left out, because it is the only type that is too small for Incheon.
  const [listing, other] = listings.filter(({ aircraft_id }) => aircraft_id !== 'SP002');
  if (!listing || !other) throw new Error('NO_LISTING');
  const wishFor = ({ id, aircraft_id, icao, life_ratio }: typeof listing, registration: string) => ({
    listingId: id,
    aircraftTypeId: aircraft_id,
    pickupIcao: icao,
    lifeRatio: life_ratio,
    destinationIcao: 'RKSI',
    registration,
    regCountry: 'KR',
  });
  const wish = wishFor(listing, 'HL3001');
  const buy = (changes: Partial<typeof wish> = {}) => handlers['v1:market-used-purchase']({ ...wish, ...changes });
  const refusals = [
    [{ listingId: 0 }, 'INVALID_USED_LISTING_ID'],
    [{ listingId: 99_999 }, 'USED_LISTING_NOT_FOUND'],
    [{ lifeRatio: 0.6001 }, 'USED_LISTING_MISMATCH'],
  ] as const;
  for (const [changes, code] of refusals) expect(await buy(changes)).toMatchObject({ ok: false, code });

  await lose('/v1/market/used/purchase', buy);
  const [operation] = pendingQueue.all();
  if (!operation) throw new Error('NOT_QUEUED');
  const bought = await retrySenders.USED_MARKET_PURCHASE(operation);
  expect(bought).toMatchObject({ ok: true });
  const news = expect.objectContaining({ kind: 'USED_MARKET_PURCHASE', listingId: listing.id });
  expect(pushToWindow).toHaveBeenCalledWith('v1:durable-gameplay-completed', news);
  expect(pendingQueue.all()).toEqual([]);
  expect(db.prepare('SELECT id FROM used_aircraft_market WHERE id = ?').get(listing.id)).toBeUndefined();
  const after = await compare();
  expect(after.fleet).toBe(before.fleet + 1);
  expect(await buy({ registration: 'HL3002' })).toMatchObject({ ok: false, code: 'USED_LISTING_NOT_FOUND' });
  expect(await compare()).toEqual(after);

  // If only the first answers are lost, the request is repeated, and the caller still gets a result.
  switches.drop({ path: '/v1/market/used/purchase', count: 2 });
  expect(await buy(wishFor(other, 'HL3003'))).toMatchObject({ ok: true, replayed: true });
  expect(await compare()).toMatchObject({ fleet: after.fleet + 1 });
});

test("items from the shop are paid for only once, even if the server's answers are lost", async () => {
  const { handlers, compare, db } = await openMarket();
  const shop = await handlers['v1:shop-state']('RKSI');
  const [item, other] = shop.ok ? shop.data.items.filter(({ quantity }) => quantity > 2) : [];
  if (!item || !other) throw new Error('NOTHING_ON_SALE');
  const before = await compare();
  const buy = (id: string) => handlers['v1:shop-buy']('RKSI', id);
  await lose('/v1/shop/buy', () => buy(item.item_id));
  expect(await buy(item.item_id)).toMatchObject({ ok: true, replayed: true });
  await lose('/v1/shop/buy', () => buy(item.item_id));
  expect(await buy(other.item_id)).toMatchObject({ ok: true });
  // The save already has the item whose purchase got no answer, so this request is a new purchase.
  expect(await buy(item.item_id)).toMatchObject({ ok: true, replayed: false });
  const after = await compare();
  expect(after.balance).toBe(before.balance - 3 * item.price - other.price);
  expect(after.inventory).toHaveLength(before.inventory.length + 2);

  switches.drop({ path: '/v1/inventory/sell' });
  const sold = await handlers['v1:inventory-sell'](item.item_id, 0);
  expect(sold).toMatchObject({ ok: true, replayed: true });
  const earned = sold.ok ? sold.data.sale.total : 0;
  expect(await compare()).toMatchObject({ balance: after.balance + earned });

  // The server books the purchase, but the save can't be written.
  db.exec("CREATE TRIGGER full BEFORE UPDATE ON inventory BEGIN SELECT RAISE(ABORT, 'DISK_FULL'); END");
  expect(await buy(other.item_id)).toMatchObject({ ok: false });
  db.exec('DROP TRIGGER full');
  // The same request corrects the save, and costs nothing more.
  expect(await buy(other.item_id)).toMatchObject({ ok: true, replayed: true });
  await compare();

  expect(await handlers['v1:inventory-sell-all']([])).toMatchObject({ ok: false, code: 'INVALID_REQUEST', status: 400 });
});

test("aircraft from an old save are copied to the game server, and get the server's ids", async () => {
  const { handlers, db, pushToWindow, change } = await openMarket();
  change(({ game }) => {
    game.missingImports = ['aircraft'];
  });
  db.exec(`INSERT INTO owned_aircraft (id, aircraft_id, name, parked_icao, hobbs_hours, last_maintenance_at, remaining_life_hours)
    VALUES (50, 'SP001', 'Old', 'RKSI', 1.0001, '', 90)`);
  expect(await handlers['v1:aircraft-import']()).toMatchObject({ ok: true });
  const readLink = db.prepare('SELECT server_instance_id FROM owned_aircraft WHERE id = 50').pluck();
  const linked = expect.arrayContaining([{ localId: 50, instanceId: readLink.get() }]);
  expect(pushToWindow).toHaveBeenCalledWith('v1:aircraft-instance-map', linked);
  const [imported] = change(({ game }) => game.aircraft.filter(({ local_id }) => local_id === 50));
  expect(imported).toMatchObject({ hobbs_hours: 1.0001, last_maintenance_hobbs: null, remaining_life_hours: 90 });

  expect(() => handlers['v1:aircraft-link-instance'](50, 'another')).toThrow('AIRCRAFT_LINKED');
  db.exec('UPDATE owned_aircraft SET server_instance_id = NULL WHERE id = 50');
  expect(handlers['v1:aircraft-link-instance'](50, 'another')).toBe(true);
  expect(readLink.get()).toBe('another');
});
