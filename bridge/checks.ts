/** Checks of single arguments that arrive from the page. They judge the kind, the handler judges the meaning. */
import {
  absentOr,
  anything,
  fields,
  flag,
  listOf,
  nullOr,
  number,
  oneOf,
  type Shape,
  record as someRecord,
  text,
} from '../rules/shapes.ts';

export type Check<T> = Shape<T>;

export { anything, flag, nullOr as nullable, number, oneOf, text };

/** The argument's own type says that it may be missing. */
export const optional = absentOr as <T>(check: Check<T>) => Check<T>;

// Check<never> fits an argument of any type: what else the record holds is for the handler to judge.
export const record = someRecord as Check<never>;
export const records = listOf(someRecord) as Check<never>;
export const texts = listOf(text) as Check<never>;
/** For a handler that can do nothing without these fields. */
export const recordWith = (shapes: Readonly<Record<string, Check<unknown>>>) => fields(shapes) as Check<never>;
