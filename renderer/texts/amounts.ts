/** Writes numbers, money and spans of time in the player's language. */
import { getIntlLocale } from './language.ts';
import { t } from './texts.ts';

export const formatNumber = (value: number): string => value.toLocaleString(getIntlLocale());

export const dollars = (amount: number): string => `${amount < 0 ? '-' : ''}$${formatNumber(Math.abs(amount))}`;

/** Turns a fraction into a percentage, such as 0.07 into 7. */
export const percent = (rate: number): number => Math.round(rate * 100);

/** Returns a text such as "2h 5m". `minutes` doesn't have to be a whole number. */
export const hoursAndMinutes = (minutes: number): string => {
  const whole = Math.round(minutes);
  const hours = Math.floor(whole / 60);
  const rest = `${whole % 60}${t('hgr_unit_min')}`;
  return hours > 0 ? `${hours}${t('unit_hour')} ${rest}` : rest;
};

/** Returns minutes and seconds, such as "62:05", and never less than "0:00". */
export const formatMmSs = (ms: number): string => {
  const seconds = Math.max(0, Math.ceil(ms / 1000));
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
};
