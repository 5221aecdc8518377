/** Computes flight times, and writes times and loads as texts. The units are the same in every language. */
import { ferrySpeedKts } from '../../rules/fleet/ferry.ts';
import { formatNumber } from '../texts/amounts.ts';
import { hoursAndMinutes, shortDuration } from '../texts/durations.ts';
import { t } from '../texts/texts.ts';

/** The minutes that taxi, climb and approach add to the time in cruise. */
const NOT_CRUISING_MIN = 25;

/**
 * Estimates how long a flight takes, in whole minutes. `category` is a mission class, or a category of the aircraft catalogue.
 */
export const calcMissionTime = (distanceNm: number, category: string, cruiseSpeedKts?: number | null): number =>
  Math.round((distanceNm / ferrySpeedKts(cruiseSpeedKts, category)) * 60 + NOT_CRUISING_MIN);

export const formatDuration = (minutes: number): string => hoursAndMinutes(minutes, 'hr', 'min');

/** Writes how long an offer is still valid, such as "1h 2m". */
export const formatRemaining = (seconds: number): string => {
  if (seconds <= 0) return t('mls_expired');
  return seconds < 60 ? `${seconds}s` : shortDuration(seconds / 60);
};

const formatCargoAmount = (kg: number): string => (kg < 1000 ? `${formatNumber(kg)} kg` : `${Number((kg / 1000).toFixed(1))} t`);

const formatCargoWeight = (capacityKg: number | null | undefined, loadFactor: number | null | undefined): string => {
  const kg = Math.round((capacityKg ?? Number.NaN) * (loadFactor ?? Number.NaN));
  return Number.isFinite(kg) && kg >= 0 ? formatCargoAmount(kg) : '— kg';
};

/** Writes the weight of the cargo for use within a sentence: without a space before the unit, as in "850kg". */
export const formatCargoBriefWeight = (capacityKg: number | null | undefined, loadFactor: number | null | undefined): string =>
  formatCargoWeight(capacityKg, loadFactor).replace(/(\d) /, '$1');

export const formatCargoLoad = (capacityKg: number | null | undefined, loadFactor: number): string =>
  `${formatCargoWeight(capacityKg, loadFactor)} · ${Math.round(loadFactor * 100)}%`;
