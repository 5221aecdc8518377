/** How the simulator's description of an airport is worded. */
import type { FacilityApproach } from '../../rules/records/telemetry.ts';
import { countryName } from '../looks/countries.ts';
import { grouped } from '../texts/amounts.ts';

export const NO_TEXT = '—';

const emptyWords = ['', '-', NO_TEXT, 'unknown', 'none'];

/** The simulator sends the keys of its own texts ("TT:...") where it hasn't looked them up. */
const isUsableAirportFacilityText = (text: unknown): text is string => {
  if (typeof text !== 'string') return false;
  const word = text.trim().toLowerCase();
  return !emptyWords.includes(word) && !word.startsWith('tt:');
};

/** The simulator's word goes first, then that of the reference data. */
export const airportFacilityText = (own: unknown, known: unknown): string =>
  [own, known].find(isUsableAirportFacilityText)?.trim() ?? NO_TEXT;

/** A code becomes a name; a name stays. */
export const airportFacilityCountryName = (text: string): string =>
  /^[a-z]{2}$/i.test(text) ? countryName(text.toUpperCase()) : text;

const metersToFeet = (meters: number): number => Math.round(meters * 3.28084);

export const feetText = (meters: number | null): string => (meters === null ? NO_TEXT : `${grouped(metersToFeet(meters))} ft`);

/** Such as "09L". */
export const formatRunwayEnd = (number: string | number, designator: string | null | undefined): string => {
  const label = String(number).padStart(2, '0');
  if (!designator) return label;
  return /^[lrc]$/i.test(designator) ? `${label}${designator}` : `${label} ${designator}`;
};

/** Each kind once. */
export const runwayApproachTypes = (
  approaches: readonly FacilityApproach[],
  number: string,
  designator: string,
): readonly string[] => [
  ...new Set(
    approaches
      .filter(({ runwayNumber, runwayDesignator }) => runwayNumber === number && runwayDesignator === designator)
      .flatMap(({ type }) => type || []),
  ),
];

/** Of several systems, separated by "/". */
export const uniqueGuidance = (vasi: string | null | undefined): readonly string[] => [
  ...new Set((vasi ?? '').split('/').flatMap((part) => (/^(none)?$/i.test(part.trim()) ? [] : part.trim()))),
];

export const formatVisualGuidance = (vasi: string | null | undefined): string => uniqueGuidance(vasi).join(' / ') || 'None';
