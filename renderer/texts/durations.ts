/** Writes durations. Only whole minutes count, so a screen that shows the nearest minute rounds first. */
import { twoDigits } from '../../rules/times.ts';
import { formatNumber } from './amounts.ts';
import { fill, type TextKey, t } from './texts.ts';

/** Returns whole hours and the minutes that are left, for texts with {h} and {m}. */
export const splitMinutes = (minutes: number): { readonly h: number; readonly m: number } => {
  const whole = Number.isFinite(minutes) ? Math.max(0, Math.floor(minutes)) : 0;
  return { h: Math.floor(whole / 60), m: whole % 60 };
};

/** Fills a text in which {m} always has two digits, such as "Expires in 5h 07m". */
export const fillDuration = (key: TextKey, minutes: number): string => {
  const { h, m } = splitMinutes(minutes);
  return fill(t(key), { h, m: twoDigits(m) });
};

/** Returns a text such as "2h 5m" or "45m", with the units in the player's language unless others are given. */
export const hoursAndMinutes = (minutes: number, hour: string = t('unit_hour'), minute: string = t('hgr_unit_min')): string => {
  const { h, m } = splitMinutes(minutes);
  return `${h > 0 ? `${h}${hour} ` : ''}${m}${minute}`;
};

/** Returns a text such as "1h 5m", "2h" or "45m", the same in every language. */
export const shortDuration = (minutes: number): string => hoursAndMinutes(minutes, 'h', 'm').replace(' 0m', '');

/** Returns hours and minutes, such as "1:05". */
export const formatHhMm = (minutes: number): string => {
  const { h, m } = splitMinutes(minutes);
  return `${formatNumber(h)}:${twoDigits(m)}`;
};

/** Returns minutes and seconds, such as "62:05", and never less than "0:00". */
export const formatMmSs = (ms: number): string => {
  const seconds = Math.max(0, Math.ceil(ms / 1000));
  return `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;
};
