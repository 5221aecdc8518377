/** Where types of aircraft are sold used, and which regions see each other's listings. */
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

/** `marketRegion` of a type: "GLOBAL", or regions, groups of regions and airports separated by commas. */
export const isAcInRegion = (marketRegion: string, region: RegionCode): boolean =>
  marketRegion === 'GLOBAL' ||
  marketRegion
    .split(',')
    .map((token) => token.trim())
    .some(
      (token) => token === region || MARKET_REGION_ALIAS.get(token)?.includes(region) || ICAO_TO_REGION.get(token) === region,
    );

/** Those whose listings a region shows. The page names the region, and may name one that nobody knows. */
export const regionsShownIn = (region: string): readonly string[] => [
  region,
  ...(Object.hasOwn(ADJACENT_REGIONS, region) ? ADJACENT_REGIONS[region as RegionCode] : []),
];
