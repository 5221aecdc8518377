/** Reads records that the server or the page sent. What is missing or of another kind counts as empty. */

export type Fields = Readonly<Record<string, unknown>>;

export const fieldsOf = (value: unknown): Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Fields) : {};

export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

export const isNumber = (value: unknown): value is number => Number.isFinite(value);

export const numberOrText = (value: unknown): string => (isNumber(value) ? String(value) : textOf(value));
