/** Checks of single arguments that arrive from the page. They judge the kind, the handler judges the meaning. */

export interface Check<T> {
  (value: unknown): boolean;
  readonly accepts?: T;
}

export const text: Check<string> = (value) => typeof value === 'string';
export const number: Check<number> = (value) => typeof value === 'number' && Number.isFinite(value);
export const flag: Check<boolean> = (value) => typeof value === 'boolean';

// Check<never> fits an argument of any type: what the record holds is for the handler to judge.
export const record: Check<never> = (value) => typeof value === 'object' && value !== null && !Array.isArray(value);
export const list: Check<never> = (value) => Array.isArray(value);
/** Fits only where the handler, too, takes the argument as unknown. */
export const anything: Check<unknown> = () => true;

export const oneOf =
  <T extends string | number>(...values: T[]): Check<T> =>
  (value) =>
    (values as unknown[]).includes(value);

export const optional =
  <T>(check: Check<T>): Check<T> =>
  (value) =>
    value === undefined || check(value);

export const nullable =
  <T>(check: Check<T>): Check<T | null> =>
  (value) =>
    value === null || check(value);
