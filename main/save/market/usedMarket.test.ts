import Sqlite, { type Database } from 'better-sqlite3';
import { beforeEach, expect, test } from 'vitest';
import { createManualClock } from '../../testClock.ts';
import { ensureUsedMarketSchema } from '../schema/gameStateTables.ts';
import { createUsedMarket } from './usedMarket.ts';

const shipped = (sql: string): Database => {
  const db = new Sqlite(':memory:');
  db.exec(sql);
  return db;
};

const setUp = () => {
  const save = new Sqlite(':memory:');
  ensureUsedMarketSchema(save);
  const aircraft = shipped(`
    CREATE TABLE aircraft (aircraft_id, category, engine_count, price_new, is_military, pilot_only, market_region, market_airport_type);
    INSERT INTO aircraft VALUES ('SP002', 'Single Piston', 1, 100000, 0, 0, 'IN,LK', 'small'),
      ('AL023', 'Airliner', 2, 900000, 0, 0, 'LK', 'large'), ('SP003', 'Single Piston', 1, 80000, 0, 0, NULL, 'small'),
      ('ML001', 'Jet', 1, 80000, 1, 0, 'GLOBAL', 'large')`);
  const airports = shipped(`
    CREATE TABLE airports (icao, type, iso_country, iso_region, continent, lon, closed, runway_rank);
    INSERT INTO airports VALUES ('VCBI', 'large_airport', 'LK', '', 'AS', 80, 0, 1), ('VIDP', 'medium_airport', 'IN', '', 'AS', 77, 0, 1),
      ('VCCC', 'medium_airport', 'LK', '', 'AS', 80, 0, 1), ('VCCX', 'small_airport', 'LK', '', 'AS', 80, 1, 1),
      ('GMML', 'medium_airport', 'EH', '', 'AF', -13, 0, 1)`);
  const clock = createManualClock();
  const market = createUsedMarket({
    save: { getGameStateDb: () => save },
    reference: { getAircraftDb: () => aircraft, getAirportsDb: () => airports },
    clock,
  });
  return { save, aircraft, clock, ...market };
};

let market: ReturnType<typeof setUp>;
beforeEach(() => {
  market = setUp();
});

const listed = (regionCode: string) => {
  const rows = market.handlers['market:get-used-global']({ regionCode });
  return rows instanceof Promise ? [] : rows;
};

test('listings of used aircraft are also shown in neighbouring regions, until they expire', async () => {
  const { handlers, clock, save } = market;
  expect(handlers['market:init-used']()).toEqual({ ok: true, generated: 3 });
  const places = (region: string) =>
    listed(region)
      .map(({ aircraft_id, icao }) => `${aircraft_id} at ${icao}`)
      .sort();
  expect(places('LK')).toEqual(['SP002 at VCCC', 'SP002 at VIDP']);
  expect(places('AU')).toEqual([]);
  expect(places('constructor')).toEqual([]);

  await clock.advance(3 * 3_600_000);
  expect(places('LK')).toEqual([]);
  expect(handlers['market:init-used']()).toEqual({ ok: true, generated: 3 });
  // The airliner from the first listings is still for sale.
  expect(save.prepare('SELECT count(*) FROM used_aircraft_market').pluck().get()).toBe(4);
});

test("listings of used aircraft follow the catalogue's prices, and are removed when their type or airport leaves the market", () => {
  const { aircraft, save, doInitUsedMarket } = market;
  doInitUsedMarket();
  aircraft.exec("UPDATE aircraft SET price_new = 200000 WHERE aircraft_id = 'SP002'");
  for (const { price, price_new, life_ratio } of listed('LK')) {
    expect({ price, price_new }).toEqual({ price: Math.round(200_000 * life_ratio), price_new: 200_000 });
  }
  save.exec("UPDATE used_aircraft_market SET icao = 'GMML' WHERE region_code = 'IN'");
  expect(listed('LK')).toHaveLength(1);
  aircraft.exec('UPDATE aircraft SET price_new = 0');
  expect(listed('LK')).toEqual([]);
  expect(save.prepare('SELECT count(*) FROM used_aircraft_market').pluck().get()).toBe(0);
});

test('a listed used aircraft can be bought only once, and not after the listing has expired', async () => {
  const { handlers, clock, doInitUsedMarket } = market;
  doInitUsedMarket();
  const [first, second] = listed('LK');
  const buy = (listing = first) => handlers['market:buy-used']({ market_id: listing?.id ?? 0 });
  expect(buy()).toEqual({ ok: true, listing: first });
  expect(buy()).toEqual({ ok: false, error: 'EXPIRED' });
  await clock.advance(3 * 3_600_000);
  expect(buy(second)).toEqual({ ok: false, error: 'EXPIRED' });
});

test("if listings are dated in the future because the computer's clock was put back, they are replaced", () => {
  market.save.exec(`
    INSERT INTO used_aircraft_market (region_code, icao, aircraft_id, price, price_new, generated_at, expires_at, life_ratio)
      VALUES ('LK', 'VCBI', 'SP002', 1, 100000, '2099-01-01T00:00:00.000Z', '2099-01-01T03:00:00.000Z', 0.5)`);
  expect(market.doInitUsedMarket()).toEqual({ ok: true, generated: 3 });
  expect(market.save.prepare('SELECT count(*) FROM used_aircraft_market').pluck().get()).toBe(3);
});
