import { expect, test } from 'vitest';
import { generateUsedAircraftListings, type MarketState, type SellableAircraftType } from './generateUsedAircraftListings.ts';
import { isAcInRegion } from './marketRegions.ts';

test.each([
  ['GLOBAL', 'KR SEA ME AU'],
  ['AS', 'KR SEA ME'],
  ['RKSI', 'KR'],
  ['OC, RKSI', 'KR AU'],
  ['ASIA', ''],
])('an aircraft type with the market region "%s" is sold in these regions: "%s"', (marketRegion, regions) => {
  const asked = ['KR', 'SEA', 'ME', 'AU'] as const;
  expect(asked.filter((region) => isAcInRegion(marketRegion, region)).join(' ')).toBe(regions);
});

const types = (count: number, type: Partial<SellableAircraftType>): SellableAircraftType[] =>
  Array.from({ length: count }, (_, i) => ({
    aircraft_id: `${type.category}${type.engine_count ?? ''}-${i}`,
    category: 'Single Piston',
    engine_count: 1,
    price_new: 100_001,
    market_region: 'KR',
    ...type,
  }));

const generate = (state: Partial<MarketState>) =>
  generateUsedAircraftListings({
    listings: [],
    catalogue: [],
    sellers: (region, type) => [`${region} ${type}`],
    now: 0,
    random: Math.random,
    ...state,
  });

test.each([
  [{ category: 'Turboprop', engine_count: 1 }, 12, 3, ['small', 'medium']],
  [{ category: 'Turboprop', engine_count: 2 }, 10, 8, ['small', 'medium', 'large']],
  [{ category: 'Jet' }, 5, 24, ['medium', 'large']],
  [{ category: 'Airliner' }, 4, 48, ['large']],
  [{ category: 'Military' }, 0, 0, []],
] as const)(
  'for aircraft types such as %o, each region gets %d listings of used aircraft, which expire after %d hours',
  (type, count, hours, sellers) => {
    const catalogue = types(20, type);
    const listings = generate({ catalogue });
    expect(new Set(listings.map(({ aircraft_id }) => aircraft_id)).size).toBe(count);
    expect(listings).toHaveLength(count);
    for (const { icao, expires_at, life_ratio, price } of listings) {
      expect(sellers.map((size) => `KR ${size}_airport`)).toContain(icao);
      expect(Date.parse(expires_at)).toBe(hours * 3_600_000);
      expect(life_ratio).toBeGreaterThanOrEqual(0.3);
      expect(life_ratio).toBeLessThanOrEqual(0.6);
      expect(price).toBe(Math.round(100_001 * life_ratio));
    }
    // When three listings are gone, only three new ones are added.
    expect(generate({ catalogue, listings: listings.slice(3) })).toHaveLength(Math.min(3, count));
    expect(generate({ catalogue, listings: [...listings, ...listings] })).toEqual([]);
  },
);

test('a region without an airport that sells aircraft gets no listings of used aircraft', () => {
  expect(generate({ catalogue: types(20, {}), sellers: () => [] })).toEqual([]);
});
