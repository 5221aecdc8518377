/** Writes numbers and money in the player's language. */
import { getIntlLocale } from './language.ts';

export const formatNumber = (value: number): string => value.toLocaleString(getIntlLocale());

export const dollars = (amount: number): string => `${amount < 0 ? '-' : ''}$${formatNumber(Math.abs(amount))}`;

/** Turns a fraction into a percentage, such as 0.07 into 7. */
export const percent = (rate: number): number => Math.round(rate * 100);
