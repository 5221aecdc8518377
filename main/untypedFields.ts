/** Reads records that the server or the page has sent. A field that is missing or has another type counts as empty. */
import { type Fields, fits, number, record, sound, text } from '../rules/shapes.ts';

export type { Fields } from '../rules/shapes.ts';

export const fieldsOf = (value: unknown): Fields => sound(record, value) ?? {};

export const textOf = (value: unknown): string => sound(text, value) ?? '';

export const isNumber = (value: unknown): value is number => fits(number, value);

export const numberOrText = (value: unknown): string => (isNumber(value) ? String(value) : textOf(value));
