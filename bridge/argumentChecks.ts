/** Checks the type of each argument that comes from the page. Whether the value makes sense is for the handler to judge. */
import {
  absentOr,
  anyObject,
  anything,
  listOf,
  nullOr,
  number,
  oneOf,
  type Shape,
  shapeWithFields,
  text,
  trueOrFalse,
} from '../rules/valueShapes.ts';

export type ArgumentCheck<T> = Shape<T>;

export { anything, nullOr as nullable, number, oneOf, text, trueOrFalse };

/**
 * Makes an argument optional. The cast is needed because `declareArguments` expects a check whose type doesn't include
 * `undefined`, even for an optional argument.
 */
export const optional = absentOr as <T>(check: ArgumentCheck<T>) => ArgumentCheck<T>;

// These checks look only at the outer type, and not at the fields of a record. Their type `ArgumentCheck<never>` fits arguments
// of any type.
export const anyRecord = anyObject as ArgumentCheck<never>;
export const recordList = listOf(anyObject) as ArgumentCheck<never>;
export const textList = listOf(text) as ArgumentCheck<never>;
/** Checks a record, and those of its fields that the handler can't do without. */
export const recordWithFields = (shapes: Readonly<Record<string, ArgumentCheck<unknown>>>) =>
  shapeWithFields(shapes) as ArgumentCheck<never>;
