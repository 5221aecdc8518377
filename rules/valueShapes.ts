/**
 * Checks data that comes from outside, such as a column of the save, a file, a request or an answer. Without a check, wrong data
 * would only cause an error later, in code that has nothing to do with it.
 */

export const unfitValueMarker = Symbol('unfit');

/**
 * Checks a value: returns it if it fits the type, and `unfitValueMarker` otherwise. Fields that the shape doesn't name stay as
 * they are. If a part of the value doesn't fit, `path` gets the way to that part, such as ".offers", "[2]" and ".arr_icao".
 */
export type Shape<T> = (value: unknown, path?: string[]) => T | typeof unfitValueMarker;

export type ShapeValue<Of extends Shape<unknown>> = Exclude<ReturnType<Of>, typeof unfitValueMarker>;

/** The shape of each field of a `T`. */
export type FieldShapes<T> = { readonly [Name in keyof T]-?: Shape<T[Name]> };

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

const refusePart = (part: string, path: string[] | undefined): typeof unfitValueMarker => {
  path?.unshift(part);
  return unfitValueMarker;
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
/** Also accepts `lowest` and `highest` themselves. */
export const numberWithin = (lowest: number, highest: number) =>
  toShape((value): value is number => fits(number, value) && value >= lowest && value <= highest);
export const wholeNumber = toShape((value): value is number => Number.isSafeInteger(value));
export const wholeNumberWithin = (lowest: number, highest: number) =>
  toShape((value): value is number => fits(wholeNumber, value) && value >= lowest && value <= highest);
export const positiveWholeNumber = wholeNumberWithin(1, Infinity);
export const trueOrFalse = toShape((value) => typeof value === 'boolean');
export const anyObject = toShape(
  (value): value is Fields => typeof value === 'object' && value !== null && !Array.isArray(value),
);
export const list = toShape((value): value is readonly unknown[] => Array.isArray(value));
/** A string that `Date.parse` can read. */
export const dateTime = toShape((value): value is string => typeof value === 'string' && Number.isFinite(Date.parse(value)));

export const oneOf = <const T>(...values: readonly T[]): Shape<T> =>
  toShape((value): value is T => values.some((one) => one === value));

/** Returns `other` for a value that is missing or doesn't fit. */
export const withDefault =
  <T, const Other>(shape: Shape<T>, other: Other): Shape<T | Other> =>
  (value) => {
    const read = shape(value);
    return read === unfitValueMarker ? other : read;
  };

/** Null stays null, but a missing value doesn't fit. */
export const nullOr =
  <T>(shape: Shape<T>): Shape<T | null> =>
  (value, path) =>
    value === null ? null : shape(value, path);

/** A missing value stays missing, but null doesn't fit. */
export const absentOr =
  <T>(shape: Shape<T>): Shape<T | undefined> =>
  (value, path) =>
    value === undefined ? undefined : shape(value, path);

/** Null stays null, and a missing value becomes null. */
export const nullIfAbsent =
  <T>(shape: Shape<T>): Shape<T | null> =>
  (value, path) =>
    nullOr(shape)(value ?? null, path);

/** A missing value stays missing, and null becomes a missing value. */
export const absentIfNull =
  <T>(shape: Shape<T>): Shape<T | undefined> =>
  (value, path) =>
    absentOr(shape)(value ?? undefined, path);

/** Whatever doesn't fit becomes a missing value. */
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
  (value, path) => {
    if (!Array.isArray(value)) return unfitValueMarker;
    const read: T[] = [];
    for (const [index, entry] of value.entries()) {
      const item = shape(entry, path);
      if (!isFit(item)) return refusePart(`[${index}]`, path);
      read.push(item);
    }
    return read;
  };

/** Returns a list without the entries that don't fit. Anything but a list becomes an empty list. */
export const fittingEntries =
  <T>(shape: Shape<T>): Shape<readonly T[]> =>
  (value) =>
    Array.isArray(value) ? value.map((entry) => shape(entry)).filter(isFit) : [];

/** Accepts an object with any field names if all of its values fit. */
export const recordOf =
  <T>(shape: Shape<T>): Shape<Readonly<Record<string, T>>> =>
  (value) => {
    if (!fits(anyObject, value)) return unfitValueMarker;
    const read = Object.entries(value).map(([name, field]) => [name, shape(field)] as const);
    return read.every((entry): entry is readonly [string, T] => isFit(entry[1])) ? Object.fromEntries(read) : unfitValueMarker;
  };

export const shapeWithFields = <T extends object>(shapes: FieldShapes<T>): Shape<T> => {
  const named = Object.entries<Shape<unknown>>(shapes);
  return (value, path) => {
    if (!fits(anyObject, value)) return unfitValueMarker;
    const read: Record<string, unknown> = { ...value };
    for (const [name, shape] of named) {
      const field = shape(value[name], path);
      if (field === unfitValueMarker) return refusePart(`.${name}`, path);
      if (field === undefined) delete read[name];
      else read[name] = field;
    }
    return read as T;
  };
};

/** Like `shapeWithFields`, but drops the fields that `shapes` doesn't name. */
export const shapeWithOnlyFields = <T extends object>(shapes: FieldShapes<T>): Shape<T> => {
  const shape = shapeWithFields<T>(shapes);
  return (value, path) =>
    fits(anyObject, value)
      ? shape(Object.fromEntries(Object.keys(shapes).map((name) => [name, value[name]])), path)
      : unfitValueMarker;
};

/** Checks those fields of a `T` that `shapes` names, and trusts the others. */
export const partlyCheckedObject = <T extends object>(shapes: Partial<FieldShapes<NoInfer<T>>>): Shape<T> =>
  shapeWithFields(shapes as FieldShapes<T>);
