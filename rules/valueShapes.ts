/**
 * Checks data that comes from outside, such as a column of the save, a file or a server's answer. Without a check, wrong data
 * would only cause an error later, in code that has nothing to do with it.
 */

export const unfitValueMarker = Symbol('unfit');

/**
 * Checks a value: returns it if it fits the type, and `unfitValueMarker` otherwise. Fields that the shape doesn't name stay as
 * they are.
 */
export type Shape<T> = (value: unknown) => T | typeof unfitValueMarker;

export type ShapeValue<Of extends Shape<unknown>> = Exclude<ReturnType<Of>, typeof unfitValueMarker>;

export type Fields = Readonly<Record<string, unknown>>;

const isFit = <T>(read: T | typeof unfitValueMarker): read is T => read !== unfitValueMarker;

export const fits = <T>(shape: Shape<T>, value: unknown): value is T => shape(value) !== unfitValueMarker;

/** Returns the value as the shape reads it, or null when it doesn't fit. */
export const fittingOrNull = <T>(shape: Shape<T>, value: unknown): T | null => {
  const read = shape(value);
  return read === unfitValueMarker ? null : read;
};

/**
 * Parses a string of JSON, and checks the value in it. Returns null when the string is missing or damaged, or when the value
 * doesn't fit.
 */
export const parseAndCheckJson = <T>(text: unknown, shape: Shape<T>): T | null => {
  if (typeof text !== 'string' || text === '') return null;
  try {
    return fittingOrNull(shape, JSON.parse(text));
  } catch {
    // Damaged JSON counts as a missing value, so that the caller can still read everything else.
    return null;
  }
};

const toShape =
  <T>(isIt: (value: unknown) => value is T): Shape<T> =>
  (value) =>
    isIt(value) ? value : unfitValueMarker;

export const anything: Shape<unknown> = (value) => value;
/** Accepts everything but undefined, even null. */
export const notUndefined: Shape<unknown> = (value) => (value === undefined ? unfitValueMarker : value);
export const text = toShape((value) => typeof value === 'string');
/** A string that isn't empty. */
export const nonEmptyText = toShape((value): value is string => typeof value === 'string' && value !== '');
export const number = toShape((value): value is number => Number.isFinite(value));
export const trueOrFalse = toShape((value) => typeof value === 'boolean');
export const anyObject = toShape(
  (value): value is Fields => typeof value === 'object' && value !== null && !Array.isArray(value),
);
export const list = toShape((value): value is readonly unknown[] => Array.isArray(value));
/** A string that `Date.parse` can read. */
export const dateTime = toShape((value): value is string => typeof value === 'string' && Number.isFinite(Date.parse(value)));

export const oneOf = <const T>(...values: readonly T[]): Shape<T> =>
  toShape((value): value is T => values.some((one) => one === value));

export const nullOr =
  <T>(shape: Shape<T>): Shape<T | null> =>
  (value) =>
    value === null ? null : shape(value);

export const absentOr =
  <T>(shape: Shape<T>): Shape<T | undefined> =>
  (value) =>
    value === undefined ? undefined : shape(value);

/** Returns `other` for a value that is missing or doesn't fit. */
export const withDefault =
  <T, Other>(shape: Shape<T>, other: Other): Shape<T | Other> =>
  (value) => {
    const read = shape(value);
    return read === unfitValueMarker ? other : read;
  };

/** For an optional field: it is left out when its value doesn't fit. */
export const absentIfUnfit = <T>(shape: Shape<T>): Shape<T | undefined> => withDefault(shape, undefined);

export const either =
  <Shapes extends readonly Shape<unknown>[]>(...shapes: Shapes): Shape<ShapeValue<Shapes[number]>> =>
  (value) => {
    for (const shape of shapes) {
      const read = shape(value);
      if (read !== unfitValueMarker) return read as ShapeValue<Shapes[number]>;
    }
    return unfitValueMarker;
  };

/** Accepts a list if all of its entries fit. */
export const listOf =
  <T>(shape: Shape<T>): Shape<readonly T[]> =>
  (value) => {
    if (!Array.isArray(value)) return unfitValueMarker;
    const read = value.map(shape);
    return read.every(isFit) ? read : unfitValueMarker;
  };

/** Returns a list without the entries that don't fit. Anything but a list becomes an empty list. */
export const fittingEntries =
  <T>(shape: Shape<T>): Shape<readonly T[]> =>
  (value) =>
    Array.isArray(value) ? value.map(shape).filter(isFit) : [];

/** Accepts an object with any field names if all of its values fit. */
export const recordOf =
  <T>(shape: Shape<T>): Shape<Readonly<Record<string, T>>> =>
  (value) => {
    if (!fits(anyObject, value)) return unfitValueMarker;
    const read = Object.entries(value).map(([name, field]) => [name, shape(field)] as const);
    return read.every((entry): entry is readonly [string, T] => isFit(entry[1])) ? Object.fromEntries(read) : unfitValueMarker;
  };

export const shapeWithFields = <T extends object>(shapes: { readonly [Name in keyof T]-?: Shape<T[Name]> }): Shape<T> => {
  const named = Object.entries<Shape<unknown>>(shapes);
  return (value) => {
    if (!fits(anyObject, value)) return unfitValueMarker;
    const read: Record<string, unknown> = { ...value };
    for (const [name, shape] of named) {
      const field = shape(value[name]);
      if (field === unfitValueMarker) return unfitValueMarker;
      if (field === undefined) delete read[name];
      else read[name] = field;
    }
    return read as T;
  };
};
