/** Checks of single arguments that arrive from the page. They judge the kind, the handler judges the meaning. */
import {
  absentOr,
  anything,
  flag,
  nullOr,
  number,
  oneOf,
  type Shape,
  list as someList,
  record as someRecord,
  text,
} from '../rules/shapes.ts';

export type Check<T> = Shape<T>;

export { anything, flag, nullOr as nullable, number, oneOf, text };

/** The argument's own type says that it may be missing. */
export const optional = absentOr as <T>(check: Check<T>) => Check<T>;

// Check<never> fits an argument of any type: what the record holds is for the handler to judge.
export const record = someRecord as Check<never>;
export const list = someList as Check<never>;
