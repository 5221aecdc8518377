/** Reads weather reports (METARs). */
import { toFlightWeatherCategory } from '../../rules/flight/flightWeatherCategory.ts';
import type { FlightCategory } from '../../rules/records/mission.ts';

export interface ParsedMetar {
  /** The direction in degrees from which the wind blows. */
  readonly windDir: number | 'VRB' | null;
  /** Knots, like `windGust`. */
  readonly windSpeed: number | null;
  readonly windGust: number | null;
  /** The visibility in statute miles. 10 also stands for any longer distance. */
  readonly visSm: number | null;
  /** The visibility in metres, as reported. 9999 means ten kilometres or more. Null when the report gives miles. */
  readonly visM: number | null;
  readonly tempC: number | null;
  readonly dewC: number | null;
  readonly altHpa: number | null;
  /** The codes for rain, fog and the like, as reported: "-SHRA", "BR". */
  readonly phenomena: readonly string[];
  readonly ceilingFt: number | null;
}

const METRES_PER_MILE = 1609.34;
const KNOTS_PER_MPS = 1.94384;
const HPA_PER_INCH = 33.8639;

const phenomenon =
  /^(?:[+-]?(?:VC)?(?:MI|BC|PR|DR|BL|SH|TS|FZ)?(?:DZ|RA|SN|SG|IC|PL|GR|GS|UP|FG|VA|BR|SA|DU|HZ|FU|PY|SQ|PO|SS|DS|FC|TS|RASN|SNRA)|[+-]?VCSH)$/;

/** Removes the station's code, which can look like weather: FZRA is Manono in the Congo, but also freezing rain. */
export const removeStationCode = (raw: string): string => raw.replace(/^\w+ (?=\d{6}Z\b)/, '');

const numberOf = (text: string | undefined): number | null => (text === undefined ? null : Number(text));

/** Reads a temperature: "M05" means five degrees below zero. */
const celsius = (text: string | undefined): number | null => (text?.startsWith('M') ? 0 - Number(text.slice(1)) : numberOf(text));

const readWind = (raw: string): Pick<ParsedMetar, 'windDir' | 'windSpeed' | 'windGust'> => {
  const [, direction, speed, gust, unit] =
    /\b(\d{3}|VRB)(\d{2,3})(?:G(\d{2,3}))?(KT)\b/.exec(raw) ?? /\b(\d{3}|VRB)(\d{2,3})(?:G(\d{2,3}))?(MPS)\b/.exec(raw) ?? [];
  const knots = (text: string | undefined): number | null => {
    const value = numberOf(text);
    return value !== null && unit === 'MPS' ? Math.round(value * KNOTS_PER_MPS) : value;
  };
  return { windDir: direction === 'VRB' ? 'VRB' : numberOf(direction), windSpeed: knots(speed), windGust: knots(gust) };
};

/** The visibility in metres. A number after a slash is no match, since it is the visibility along a runway. */
const METRES = /(?<!\/)\b\d{4}\b/;
const ANY_METRES = /\b\d{4}\b/;

const readVisibility = (raw: string, inMetres = METRES): Pick<ParsedMetar, 'visSm' | 'visM'> => {
  // "M1/4SM" is less than a quarter of a mile, "P6SM" more than six.
  const miles = /(?:^|\s)[MP]?(?:(\d+) )?(\d+)(?:\/(\d+))?SM\b/.exec(raw);
  if (miles) return { visSm: Number(miles[1] ?? 0) + Number(miles[2]) / Number(miles[3] ?? 1), visM: null };
  const metres = numberOf(inMetres.exec(raw)?.[0]);
  if (metres === null) return { visSm: null, visM: null };
  return metres >= 9999 ? { visSm: 10, visM: 9999 } : { visSm: metres / METRES_PER_MILE, visM: metres };
};

const readPressure = (raw: string): number | null => {
  const [, unit, digits] = /\b(Q)(\d{4})\b/.exec(raw) ?? /\b(A)(\d{4})\b/.exec(raw) ?? [];
  const value = numberOf(digits);
  return value !== null && unit === 'A' ? Math.round((value / 100) * HPA_PER_INCH) : value;
};

/**
 * Returns the height of the lowest cloud layer that covers most of the sky. A layer that names its kind of cloud, as in BKN020CB,
 * doesn't count.
 */
const readCeiling = (raw: string): number | null => {
  const layers = Array.from(raw.matchAll(/\b(?:BKN|OVC)(\d{3})\b/g), ([, hundreds]) => Number(hundreds) * 100);
  return layers.length > 0 ? Math.min(...layers) : null;
};

export const parseMetar = (report: string | null | undefined): ParsedMetar => {
  const raw = report ?? '';
  const [, temperature, dewPoint] = /\b(M?\d\d)\/(M?\d\d)\b/.exec(raw) ?? [];
  return {
    ...readWind(raw),
    ...readVisibility(raw),
    tempC: celsius(temperature),
    dewC: celsius(dewPoint),
    altHpa: readPressure(raw),
    phenomena: removeStationCode(raw)
      .split(/\s+/)
      .filter((word) => phenomenon.test(word)),
    ceilingFt: readCeiling(raw),
  };
};

/** Returns the temperature in whole degrees Celsius. */
export const parseMetarTemp = (report: string | null | undefined): number | null => parseMetar(report).tempC;

/** Returns the flight category for the reported clouds and visibility. If the report has neither, this is VFR: good weather. */
export const parseFlightCategory = (report: string | null | undefined): FlightCategory => {
  const raw = report ?? '';
  if (/\bCAVOK\b/.test(raw)) return 'VFR';
  // In fog, many stations report only the visibility along the runway, so this counts here, too.
  return toFlightWeatherCategory(readCeiling(raw), readVisibility(raw, ANY_METRES).visSm);
};

/** The colour of each flight category's badge, for its text and border. */
export const catColor: Readonly<Record<FlightCategory, string>> = {
  VFR: '#1fa84f',
  MVFR: '#2f6bc9',
  IFR: '#e07b00',
  LIFR: '#d42020',
};
/** The background colour of each flight category's badge. */
export const catBg: Readonly<Record<FlightCategory, string>> = {
  VFR: 'rgba(31,168,79,0.15)',
  MVFR: 'rgba(47,107,201,0.15)',
  IFR: 'rgba(224,123,0,0.15)',
  LIFR: 'rgba(212,32,32,0.15)',
};
