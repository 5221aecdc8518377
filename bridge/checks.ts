/** Checks the type of each argument that comes from the page. Whether the value makes sense is for the handler to judge. */
import {
  absentOr,
  anything,
  fields,
  listOf,
  nullOr,
  number,
  oneOf,
  type Shape,
  record as someRecord,
  text,
  trueOrFalse,
} from '../rules/valueShapes.ts';

export type Check<T> = Shape<T>;

export { anything, nullOr as nullable, number, oneOf, text, trueOrFalse };

/**
 * Makes an argument optional. The cast is needed because `takesArguments` expects a check whose type doesn't include `undefined`,
 * even for an optional argument.
 */
export const optional = absentOr as <T>(check: Check<T>) => Check<T>;

// These checks look only at the outer type, and not at the fields of a record. Their type `Check<never>` fits arguments of any
// type.
export const record = someRecord as Check<never>;
export const recordList = listOf(someRecord) as Check<never>;
export const textList = listOf(text) as Check<never>;
/** Checks a record, and those of its fields that the handler can't do without. */
export const recordWith = (shapes: Readonly<Record<string, Check<unknown>>>) => fields(shapes) as Check<never>;
