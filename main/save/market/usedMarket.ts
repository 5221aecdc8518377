/** Generates the listings of used aircraft around the world, and keeps them in the save. The game server carries out the sale. */
import type { PageCallHandlers } from '../../../bridge/pageApis.ts';
import type { ReferenceQueries } from '../../../reference/referenceQueries.ts';
import { refreshUsedMarketPrices } from '../../../rules/market/aircraftPrices.ts';
import type { CatalogueAircraft, UsedAircraftRow } from '../../../rules/records/aircraft.ts';
import type { Clock } from '../../clock.ts';
import type { SaveDatabaseAccess } from '../saveDatabaseAccess.ts';
import { generateUsedAircraftListings, type SellableAircraftType } from './generateUsedAircraftListings.ts';
import { listRegionWithNeighbours } from './marketRegions.ts';
import { readSalesAirports, type SalesAirports } from './salesAirports.ts';

interface UsedMarketServices {
  readonly save: Pick<SaveDatabaseAccess, 'getGameStateDb'>;
  readonly reference: Pick<ReferenceQueries, 'getAircraftDb' | 'getAirportsDb'>;
  readonly clock: Pick<Clock, 'now'>;
}

export interface UsedMarket {
  /** Updates the prices in the save to those of the catalogue, which may be newer. To be called before a price is read. */
  refreshLocalUsedMarketPrices(): void;
  /** Returns the codes of all airports that never sell aircraft. */
  excludedAircraftSalesIcaos(): ReadonlySet<string>;
  /** Removes expired listings, and generates new ones until each region has enough. */
  doInitUsedMarket(): { ok: true; generated: number };
  readonly handlers: Pick<PageCallHandlers, 'market:init-used' | 'market:get-used-global' | 'market:buy-used'>;
}

export const createUsedMarket = (services: UsedMarketServices): UsedMarket => {
  const { save, reference, clock } = services;
  const { getGameStateDb } = save;
  // The airports are read only once, because reading them blocks the program so long that five telemetry samples have to wait.
  let salesAirports: SalesAirports | undefined;
  const getSalesAirports = (): SalesAirports => {
    salesAirports ??= readSalesAirports(reference.getAirportsDb());
    return salesAirports;
  };
  const excludedAircraftSalesIcaos = () => getSalesAirports().excluded;
  const excludedAsJson = () => JSON.stringify([...excludedAircraftSalesIcaos()]);
  const nowText = () => new Date(clock.now()).toISOString();

  const refreshLocalUsedMarketPrices = (): void => {
    const db = getGameStateDb();
    const catalogue = reference
      .getAircraftDb()
      .prepare<[], Pick<CatalogueAircraft, 'aircraft_id' | 'price_new'>>('SELECT aircraft_id, price_new FROM aircraft')
      .all();
    const { repriced, withdrawn } = refreshUsedMarketPrices(
      db.prepare<[], UsedAircraftRow>('SELECT * FROM used_aircraft_market').all(),
      new Map(catalogue.map(({ aircraft_id, price_new }) => [aircraft_id, price_new])),
    );
    const update = db.prepare('UPDATE used_aircraft_market SET price = @price, price_new = @price_new WHERE id = @id');
    const remove = db.prepare('DELETE FROM used_aircraft_market WHERE id = ?');
    db.transaction(() => {
      for (const listing of repriced) update.run(listing);
      for (const id of withdrawn) remove.run(id);
    })();
  };

  const doInitUsedMarket = (): { ok: true; generated: number } => {
    refreshLocalUsedMarketPrices();
    const db = getGameStateDb();
    // Listings dated in the future were generated before the computer's clock was put back, and would stay until that date.
    db.prepare(
      `DELETE FROM used_aircraft_market WHERE expires_at <= @now OR generated_at > @now OR icao IN (SELECT value FROM json_each(@excluded))`,
    ).run({ now: nowText(), excluded: excludedAsJson() });
    const newListings = generateUsedAircraftListings({
      listings: db.prepare<[], UsedAircraftRow>('SELECT * FROM used_aircraft_market').all(),
      catalogue: reference
        .getAircraftDb()
        .prepare<[], SellableAircraftType>(
          `SELECT aircraft_id, category, engine_count, price_new, market_region FROM aircraft
           WHERE is_military = 0 AND pilot_only = 0 AND price_new > 0
             AND market_region IS NOT NULL AND market_airport_type IS NOT NULL`,
        )
        .all(),
      sellers: getSalesAirports().of,
      now: clock.now(),
      random: Math.random,
    });
    const insert = db.prepare(
      `INSERT INTO used_aircraft_market (region_code, icao, aircraft_id, price, price_new, generated_at, expires_at, life_ratio)
       VALUES (@region_code, @icao, @aircraft_id, @price, @price_new, @generated_at, @expires_at, @life_ratio)`,
    );
    db.transaction(() => {
      for (const listing of newListings) insert.run(listing);
    })();
    return { ok: true, generated: newListings.length };
  };

  return {
    refreshLocalUsedMarketPrices,
    excludedAircraftSalesIcaos,
    doInitUsedMarket,
    handlers: {
      'market:init-used': doInitUsedMarket,
      'market:get-used-global': ({ regionCode }) => {
        refreshLocalUsedMarketPrices();
        return getGameStateDb()
          .prepare<[object], UsedAircraftRow>(
            // AL023, the freighter version of AL022, can be in the table, but is never offered.
            `SELECT * FROM used_aircraft_market
             WHERE region_code IN (SELECT value FROM json_each(@regions)) AND expires_at > @now AND aircraft_id <> 'AL023'
               AND icao NOT IN (SELECT value FROM json_each(@excluded))
             ORDER BY expires_at`,
          )
          .all({ regions: JSON.stringify(listRegionWithNeighbours(regionCode)), now: nowText(), excluded: excludedAsJson() });
      },
      'market:buy-used': ({ market_id }) => {
        const listing = getGameStateDb()
          .prepare<[number, string], UsedAircraftRow>(
            'DELETE FROM used_aircraft_market WHERE id = ? AND expires_at > ? RETURNING *',
          )
          .get(market_id, nowText());
        return listing ? { ok: true, listing } : { ok: false, error: 'EXPIRED' };
      },
    },
  };
};
