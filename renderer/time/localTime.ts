/** Finds the local time of a place by its country and position. Daylight saving time is left out everywhere. */
import { nearestWorldLongitude } from '../../rules/flight/longitudesOnRepeatingWorldMap.ts';
import { twoDigits } from '../../rules/times.ts';

/** The offsets from UTC, in hours, each with the codes of the countries that use it. */
const zones: readonly (readonly [offset: number, countries: string])[] = [
  [-11, 'AS NU UM'],
  [-10, 'CK PF'],
  [-6, 'BZ CR GT HN MX NI SV'],
  [-5, 'BS CO CU EC HT JM KY PA PE TC'],
  [-4, 'AG AI AW BB BL BM BO BQ CL CW DM DO GD GP GY KN LC MF MQ PR PY SX TT VC VE VG VI'],
  [-3, 'AR FK GF GL PM SR UY'],
  [-1, 'CV'],
  [0, 'AQ BF CI FO GB GG GH GM GN GW IE IM IS JE LR ML MR PT SH SL SN ST TG'],
  [
    1,
    'AL AO AT BA BE BJ CD CF CG CH CM CZ DE DK DZ EH ES FR GA GI GQ HR HU IT LU MA ME MK MT NE NG NL NO PL RS SE SI SK TD TN XK',
  ],
  [2, 'BG BI BW CY EE EG FI GR IL JO LB LS LT LV LY MD MW MZ NA RO RW SD SS SZ UA ZA ZM ZW'],
  [3, 'BH BY DJ ER ET IQ KE KM KW MG QA SA SO SY TR TZ UG YE YT'],
  [3.5, 'IR'],
  [4, 'AE AM AZ GE MU OM RE SC'],
  [4.5, 'AF'],
  [5, 'KZ MV PK TJ TM UZ'],
  [5.5, 'IN LK'],
  [5.75, 'NP'],
  [6, 'BD BT IO KG'],
  [6.5, 'CC MM'],
  [7, 'CX ID KH LA TH VN'],
  [8, 'BN CN HK MN MO MY PH SG TW'],
  [9, 'JP KP KR PW TL'],
  [10, 'FM GU MP PG'],
  [11, 'NC NF SB VU'],
  [12, 'FJ KI MH NR NZ TV WF'],
  [13, 'TO WS'],
];

const COUNTRY_UTC_OFFSET: ReadonlyMap<string, number> = new Map(
  zones.flatMap(([offset, countries]) => countries.split(' ').map((code) => [code, offset])),
);

/** Time zones from west to east. Each offset, in hours from UTC, applies up to its longitude. */
type Borders = readonly (readonly [longitude: number, offset: number])[];

const upTo = (lon: number, borders: Borders, east: number): number => borders.find(([border]) => lon <= border)?.[1] ?? east;
const below = (lon: number, borders: Borders, east: number): number => borders.find(([border]) => lon < border)?.[1] ?? east;

const unitedStates: Borders = [
  [-114, -8],
  [-102, -7],
  [-87, -6],
];
const usOffset = (lat: number | null, lon: number): number => {
  const isHawaii = lat !== null && lat <= 25 && lon >= -161 && lon <= -154;
  if (isHawaii) return -10;
  const isAlaska = lat !== null && lat > 49 && lon <= -129;
  if (isAlaska) return -9;
  return upTo(lon, unitedStates, -5);
};

const canada: Borders = [
  [-120, -8],
  [-110, -7],
  [-95, -6],
  [-63, -5],
];
const caOffset = (lon: number): number => upTo(lon, canada, -4);

const russia: Borders = [
  [30, 2],
  [40, 3],
  [50, 4],
  [60, 5],
  [75, 6],
  [90, 7],
  [105, 8],
  [120, 9],
  [135, 10],
  [160, 11],
];
const ruOffset = (lon: number): number => below(lon, russia, 12);

const australia: Borders = [
  [129, 8],
  [141, 9.5],
];
const auOffset = (lon: number): number => below(lon, australia, 10);

const brazil: Borders = [
  [-68, -5],
  [-60, -4],
  [-32.5, -3],
];
const brOffset = (lon: number): number => upTo(lon, brazil, -2);

type PlaceOffset = (lat: number | null, lon: number) => number;

/**
 * How to find the offset in countries that span several time zones. The United States and Russia reach over the 180° meridian:
 * there their longitudes go on past it.
 */
const BIG_COUNTRY_OFFSET: ReadonlyMap<string, PlaceOffset> = new Map<string, PlaceOffset>([
  ['US', (lat, lon) => usOffset(lat, nearestWorldLongitude(lon, -100))],
  ['CA', (_, lon) => caOffset(lon)],
  ['RU', (_, lon) => ruOffset(nearestWorldLongitude(lon, 100))],
  ['AU', (_, lon) => auOffset(lon)],
  ['BR', (_, lon) => brOffset(lon)],
]);

const getCountryUtcOffset = (isoCountry: string | null, lat: number | null, lon: number | null): number | null => {
  if (!isoCountry) return null;
  const big = BIG_COUNTRY_OFFSET.get(isoCountry);
  if (big) return lon === null ? null : big(lat, lon);
  return COUNTRY_UTC_OFFSET.get(isoCountry) ?? null;
};

/** Estimates the offset for an unknown country: one hour for every 15 degrees of longitude. Adding 0 turns -0 into 0. */
const fallbackLonOffset = (lon: number): number => Math.round(lon / 15) + 0;

/** Returns the hours from UTC, negative in the west and not always whole. */
export const resolveUtcOffsetHours = (isoCountry: string | null, lat: number | null, lon: number | null): number =>
  getCountryUtcOffset(isoCountry, lat, lon) ?? (lon === null ? 0 : fallbackLonOffset(lon));

const MINUTES_OF_DAY = 24 * 60;

/** Converts a time of day such as "09:05" from UTC into local time. */
export const calcLocalStr = (utcOffset: number, utcStr: string): string => {
  const [hours = 0, minutes = 0] = utcStr.split(':').map((part) => Number(part) || 0);
  const local = hours * 60 + minutes + utcOffset * 60;
  const inDay = ((local % MINUTES_OF_DAY) + MINUTES_OF_DAY) % MINUTES_OF_DAY;
  return `${twoDigits(Math.floor(inDay / 60))}:${twoDigits(inDay % 60)}`;
};
