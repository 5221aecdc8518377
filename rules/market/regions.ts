/** The regions into which the used-aircraft market divides the world. */

/** The regions, in the order in which the market is filled with used aircraft. */
export const WL_REGIONS = [
  'KR',
  'JP',
  'CN',
  'LK',
  'AU',
  'NZ',
  'PG',
  'MN',
  'GL',
  'AK',
  'NA',
  'EU_W',
  'EU_E',
  'EU_N',
  'RU_W',
  'RU_E',
  'ME',
  'IN',
  'SEA',
  'SA',
  'AF',
  'OC',
  'AQ',
] as const;
export type RegionCode = (typeof WL_REGIONS)[number];

type Regions = Readonly<Partial<Record<string, RegionCode>>>;

const regionOfEach = (countries: Readonly<Partial<Record<RegionCode, string>>>): Regions =>
  Object.fromEntries(
    Object.entries(countries).flatMap(([region, codes]) => codes.split(' ').map((country) => [country, region as RegionCode])),
  );

/**
 * Countries whose airports all belong to one region, even those in far away parts such as Hawaii. Only Alaska is a region of its
 * own.
 */
const anywhere = regionOfEach({
  KR: 'KR',
  JP: 'JP',
  CN: 'CN',
  LK: 'LK',
  AU: 'AU',
  NZ: 'NZ',
  PG: 'PG',
  MN: 'MN',
  GL: 'GL',
  NA: 'US CA MX',
});

/**
 * The regions of European countries. An airport in Europe has no region if its country is missing here, even if `outsideEurope`
 * has the country. In this list, ME is the country Montenegro. The region ME is the Middle East.
 */
const inEurope = regionOfEach({
  EU_W: 'FR IT ES PT CH AT BE NL DE GB IE LU',
  EU_E: 'PL CZ SK HU RO BG RS HR SI BA MK ME AL MD UA BY',
  EU_N: 'LV LT EE FI SE NO DK IS',
});

const outsideEurope = regionOfEach({
  ME: 'SA AE OM QA KW BH IQ IR JO SY LB YE TR GR CY MT',
  IN: 'IN BD NP BT PK',
  SEA: 'ID MY TH VN PH MM KH LA SG BN TL TW HK MO',
});

const ofContinent: Regions = { SA: 'SA', AF: 'AF', OC: 'OC', AN: 'AQ' };

/** The region of an airport, or null: much of Central Asia and the Caribbean has none. */
export const getRegionCode = (isoCountry: string, isoRegion: string, continent: string, lon: number): RegionCode | null => {
  if (!isoCountry) return null;
  if (isoRegion === 'US-AK') return 'AK';
  // The east of Russia reaches over the 180° meridian, to negative longitudes.
  if (isoCountry === 'RU') return lon >= 0 && lon < 60 ? 'RU_W' : 'RU_E';
  const ownRegion = anywhere[isoCountry];
  if (ownRegion) return ownRegion;
  return (continent === 'EU' ? inEurope[isoCountry] : (outsideEurope[isoCountry] ?? ofContinent[continent])) ?? null;
};
