/** Puts the simulator's description of an airport into words for the player. */
import type { SimulatorApproachProcedure } from '../../rules/records/simulatorMessages.ts';
import { countryName } from '../looks/countryFlagsAndNames.ts';
import { formatNumber } from '../texts/amounts.ts';

export const DASH_FOR_MISSING_TEXT = '—';

const emptyWords = ['', '-', DASH_FOR_MISSING_TEXT, 'unknown', 'none'];

/** Whether the text can be shown. In place of some texts, the simulator sends only their keys ("TT:..."). */
const isUsableAirportFacilityText = (text: unknown): text is string => {
  if (typeof text !== 'string') return false;
  const word = text.trim().toLowerCase();
  return !emptyWords.includes(word) && !word.startsWith('tt:');
};

/** Returns the simulator's text or, if that text can't be shown, the text of the reference data. */
export const airportFacilityText = (own: unknown, known: unknown): string =>
  [own, known].find(isUsableAirportFacilityText)?.trim() ?? DASH_FOR_MISSING_TEXT;

/** Returns the name of the country for a two-letter code. Any other text stays as it is. */
export const airportFacilityCountryName = (text: string): string =>
  /^[a-z]{2}$/i.test(text) ? countryName(text.toUpperCase()) : text;

const metersToFeet = (meters: number): number => Math.round(meters * 3.28084);

export const feetText = (meters: number | null): string =>
  meters === null ? DASH_FOR_MISSING_TEXT : `${formatNumber(metersToFeet(meters))} ft`;

/** Returns a label such as "09L". */
export const formatRunwayEnd = (number: string | number, designator: string | null | undefined): string => {
  const label = String(number).padStart(2, '0');
  if (!designator) return label;
  return /^[lrc]$/i.test(designator) ? `${label}${designator}` : `${label} ${designator}`;
};

/** Returns the types of approach to this end of the runway, without duplicates. */
export const runwayApproachTypes = (
  approaches: readonly SimulatorApproachProcedure[],
  number: string,
  designator: string,
): readonly string[] => [
  ...new Set(
    approaches
      .filter(({ runwayNumber, runwayDesignator }) => runwayNumber === number && runwayDesignator === designator)
      .flatMap(({ type }) => type || []),
  ),
];

/** Returns the visual guidance systems at a runway's end, such as "PAPI 4", without duplicates. */
export const uniqueGuidance = (vasi: string | null | undefined): readonly string[] => [
  ...new Set((vasi ?? '').split('/').flatMap((part) => (/^(none)?$/i.test(part.trim()) ? [] : part.trim()))),
];

export const formatVisualGuidance = (vasi: string | null | undefined): string => uniqueGuidance(vasi).join(' / ') || 'None';
