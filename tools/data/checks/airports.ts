/** Checks what the rules of the game take for granted about airports. */
import { MSFS_CODES, STORED_CODES } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportRow } from '../airports.ts';
import { type Check, checkEveryRow, checkWholeTable } from './rule.ts';

const tradesWithTaiwan = ['ZSSS', 'ZSPD', 'ZBAA', 'ZGGG', 'ZGSZ', 'ZSNJ', 'ZSHC', 'ZUCK', 'ZUUU', 'ZHCC', 'ZGKL'];
/** An aircraft's `market_region` can contain the codes of these airports. Each code stands for the region around the airport. */
const marketPlaces = [
  'RKSI',
  'RKSS',
  'RKPC',
  'RJAA',
  'RJBB',
  'RJTT',
  'VHHH',
  'WSSS',
  'VTBS',
  'WIII',
  'WMKK',
  'VIDP',
  'VABB',
  'VOMM',
  'OMDB',
  'LTFM',
  'OERK',
  'YSSY',
  'YMML',
  'YBBN',
  'FAOR',
  'HAAB',
  'DNMM',
  'SBGR',
  'SAEZ',
  'SKBO',
];
const namedByRules = [...MSFS_CODES.keys(), 'ZKPY', 'RCTP', 'RCKH', ...tradesWithTaiwan, ...marketPlaces];

const isOpen = ({ closed }: AirportRow) => closed === 0;

export const airportChecks: readonly Check<AirportRow>[] = [
  checkEveryRow(
    ({ icao }) => icao,
    [
      ['have a code of capitals and digits', ({ icao }) => /^[A-Z0-9]{3,8}$/.test(icao)],
      ['be stored under the code that the save knows', ({ icao }) => !STORED_CODES.has(icao)],
      ['lie on the globe', ({ lat, lon }) => Math.abs(lat) <= 90 && Math.abs(lon) <= 180],
    ],
  ),
  checkWholeTable(namedByRules, 'be an open airport, as a rule names it', (rows, code) =>
    rows.some((row) => row.icao === code && isOpen(row)),
  ),
  checkWholeTable(['ZBAA', 'ZKPY'], 'be large, for the offer of an event', (rows, code) =>
    rows.some(({ icao, type }) => icao === code && type === 'large_airport'),
  ),
  checkWholeTable(['KR', 'JP', 'US'], 'have 20 smaller airports, or the boards there stay short', (rows, country) => {
    const smaller = rows.filter((row) => row.iso_country === country && isOpen(row) && row.type !== 'large_airport');
    return new Set(smaller.map(({ icao }) => icao)).size >= 20;
  }),
];
