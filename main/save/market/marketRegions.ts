/** Decides in which regions used aircraft of a type are for sale, and which listings are shown in a region. */
import type { RegionCode } from '../../../rules/market/regions.ts';

const MARKET_REGION_ALIAS: ReadonlyMap<string, readonly RegionCode[]> = new Map([
  ['EU', ['EU_W', 'EU_E', 'EU_N']],
  ['AS', ['KR', 'JP', 'CN', 'SEA', 'IN', 'MN', 'LK', 'ME']],
  ['OC', ['OC', 'AU', 'NZ', 'PG']],
  ['SA', ['SA']],
  ['AF', ['AF']],
  ['RU', ['RU_W', 'RU_E']],
  ['ME', ['ME']],
]);

const airportsOfRegion: Readonly<Partial<Record<RegionCode, string>>> = {
  KR: 'RKSI RKSS RKPC',
  JP: 'RJAA RJBB RJTT',
  CN: 'ZBAA ZSPD ZGGG',
  SEA: 'RCTP VHHH WSSS VTBS WIII WMKK',
  IN: 'VIDP VABB VOMM',
  ME: 'OMDB LTFM OERK',
  AU: 'YSSY YMML YBBN',
  AF: 'FAOR HAAB DNMM',
  SA: 'SBGR SAEZ SKBO',
};

const ICAO_TO_REGION: ReadonlyMap<string, string> = new Map(
  Object.entries(airportsOfRegion).flatMap(([region, icaos]) => icaos.split(' ').map((icao) => [icao, region] as const)),
);

const ADJACENT_REGIONS: Readonly<Record<RegionCode, readonly RegionCode[]>> = {
  KR: ['JP', 'CN'],
  JP: ['KR', 'CN'],
  CN: ['KR', 'JP', 'MN', 'SEA', 'IN'],
  SEA: ['CN', 'IN', 'AU', 'OC'],
  IN: ['CN', 'SEA', 'ME', 'LK'],
  LK: ['IN'],
  ME: ['IN', 'EU_W', 'AF'],
  EU_W: ['EU_E', 'EU_N', 'ME', 'AF', 'NA'],
  EU_E: ['EU_W', 'EU_N', 'RU_W'],
  EU_N: ['EU_W', 'EU_E', 'RU_W', 'GL'],
  RU_W: ['EU_E', 'EU_N', 'RU_E'],
  RU_E: ['RU_W', 'MN', 'AK', 'JP'],
  MN: ['CN', 'RU_E'],
  AK: ['RU_E', 'NA'],
  GL: ['EU_N', 'NA'],
  AU: ['NZ', 'PG', 'SEA', 'OC'],
  NZ: ['AU', 'OC'],
  PG: ['AU', 'OC'],
  OC: ['AU', 'NZ', 'PG'],
  NA: ['AK', 'GL', 'SA', 'EU_W'],
  SA: ['NA', 'AF'],
  AF: ['ME', 'EU_W', 'SA'],
  AQ: [],
};

/**
 * Whether an aircraft type is sold in `region`. Its `marketRegion` is "GLOBAL", or a list of regions, groups of regions and
 * airports, such as "AS, RKSI".
 */
export const isAcInRegion = (marketRegion: string, region: RegionCode): boolean =>
  marketRegion === 'GLOBAL' ||
  marketRegion
    .split(',')
    .map((token) => token.trim())
    .some(
      (token) => token === region || MARKET_REGION_ALIAS.get(token)?.includes(region) || ICAO_TO_REGION.get(token) === region,
    );

/** Returns the regions whose listings are shown in `region`, which comes from the page and may be unknown. */
export const listRegionWithNeighbours = (region: string): readonly string[] => [
  region,
  ...(Object.hasOwn(ADJACENT_REGIONS, region) ? ADJACENT_REGIONS[region as RegionCode] : []),
];
