/** How offers and flights write times and loads. The units are the same in every language. */
import { ferrySpeedKts } from '../../rules/fleet/ferry.ts';
import { grouped } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';

/** For taxi, climb and approach. */
const NOT_CRUISING_MIN = 25;

/** Whole minutes. The category may be one of the catalogue or a mission class. */
export const calcMissionTime = (distanceNm: number, category: string, cruiseSpeedKts?: number | null): number =>
  Math.round((distanceNm / ferrySpeedKts(cruiseSpeedKts, category)) * 60 + NOT_CRUISING_MIN);

export const formatDuration = (minutes: number): string => {
  const hours = Math.floor(minutes / 60);
  return `${hours > 0 ? `${hours}hr ` : ''}${minutes % 60}min`;
};

/** The time that an offer has left. */
export const formatRemaining = (seconds: number): string => {
  if (seconds <= 0) return t('mls_expired');
  if (seconds < 60) return `${seconds}s`;
  const minutes = Math.floor(seconds / 60);
  if (minutes < 60) return `${minutes}m`;
  return `${Math.floor(minutes / 60)}h${minutes % 60 ? ` ${minutes % 60}m` : ''}`;
};

const formatCargoAmount = (kg: number): string => (kg < 1000 ? `${grouped(kg)} kg` : `${Number((kg / 1000).toFixed(1))} t`);

const formatCargoWeight = (capacityKg: number | null | undefined, loadFactor: number | null | undefined): string => {
  const kg = Math.round((capacityKg ?? Number.NaN) * (loadFactor ?? Number.NaN));
  return Number.isFinite(kg) && kg >= 0 ? formatCargoAmount(kg) : '— kg';
};

/** Within a sentence. */
export const formatCargoBriefWeight = (capacityKg: number | null | undefined, loadFactor: number | null | undefined): string =>
  formatCargoWeight(capacityKg, loadFactor).replace(/(\d) /, '$1');

export const formatCargoLoad = (capacityKg: number | null | undefined, loadFactor: number): string =>
  `${formatCargoWeight(capacityKg, loadFactor)} · ${Math.round(loadFactor * 100)}%`;
