/** Numbers and money, grouped as the player's language does it. */
import { getIntlLocale } from './language.ts';

export const grouped = (value: number): string => value.toLocaleString(getIntlLocale());

export const dollars = (amount: number): string => `${amount < 0 ? '-' : ''}$${grouped(Math.abs(amount))}`;
