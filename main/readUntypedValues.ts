/** Reads records that the server or the page has sent. A field that is missing or has another type counts as empty. */
import { anyObject, type Fields, fits, fittingOrNull, number, text } from '../rules/valueShapes.ts';

export type { Fields } from '../rules/valueShapes.ts';

export const fieldsOf = (value: unknown): Fields => fittingOrNull(anyObject, value) ?? {};

export const textOrEmpty = (value: unknown): string => fittingOrNull(text, value) ?? '';

export const isNumber = (value: unknown): value is number => fits(number, value);

export const numberOrTextAsText = (value: unknown): string => (isNumber(value) ? String(value) : textOrEmpty(value));
