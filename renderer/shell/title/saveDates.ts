/** Formats the dates of saved games in the player's language. A string that isn't a date is returned unchanged. */
import { parseServerTimeMs } from '../../../rules/times.ts';
import { getIntlLocale } from '../../texts/language.ts';

const format = (text: string, date: Date, options: Intl.DateTimeFormatOptions): string =>
  Number.isNaN(date.getTime())
    ? text
    : new Intl.DateTimeFormat(getIntlLocale(), { year: 'numeric', month: 'long', day: 'numeric', ...options }).format(date);

/** Formats a calendar date, such as 2026-10-23. */
export const formatSaveDate = (text: string): string => {
  const [year, month, day] = text.split('-').map(Number);
  return year && month && day ? format(text, new Date(year, month - 1, day), {}) : text;
};

export const formatSaveDateTime = (text: string): string =>
  format(text, new Date(parseServerTimeMs(text)), { hour: 'numeric', minute: '2-digit' });
