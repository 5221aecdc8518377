/**
 * What comes from outside is read through a shape: a column of the save, a file, an answer. Whoever calls it what he
 * hopes it is fails later, in a place that knows nothing of it.
 */

export const unfit = Symbol('unfit');

/** Gives the value as its type promises it, else `unfit`. Fields that it doesn't name stay as they are. */
export type Shape<T> = (value: unknown) => T | typeof unfit;

export type Sound<Of extends Shape<unknown>> = Exclude<ReturnType<Of>, typeof unfit>;

export type Fields = Readonly<Record<string, unknown>>;

const isFit = <T>(read: T | typeof unfit): read is T => read !== unfit;

export const fits = <T>(shape: Shape<T>, value: unknown): value is T => shape(value) !== unfit;

/** Null when nothing can be made of the value. */
export const sound = <T>(shape: Shape<T>, value: unknown): T | null => {
  const read = shape(value);
  return read === unfit ? null : read;
};

/** Of a text in JSON. Null when there is none, or when nothing can be made of it. */
export const readStored = <T>(text: unknown, shape: Shape<T>): T | null => {
  if (typeof text !== 'string' || text === '') return null;
  try {
    return sound(shape, JSON.parse(text));
  } catch {
    // Damaged, it costs its own value and no other.
    return null;
  }
};

const such =
  <T>(isIt: (value: unknown) => value is T): Shape<T> =>
  (value) =>
    isIt(value) ? value : unfit;

export const anything: Shape<unknown> = (value) => value;
/** Null counts as present. */
export const present: Shape<unknown> = (value) => (value === undefined ? unfit : value);
export const text = such((value) => typeof value === 'string');
/** A text that says something. */
export const word = such((value): value is string => typeof value === 'string' && value !== '');
export const number = such((value): value is number => Number.isFinite(value));
export const flag = such((value) => typeof value === 'boolean');
export const record = such((value): value is Fields => typeof value === 'object' && value !== null && !Array.isArray(value));
export const list = such((value): value is readonly unknown[] => Array.isArray(value));
/** A text that `Date.parse` reads. */
export const dateTime = such((value): value is string => typeof value === 'string' && Number.isFinite(Date.parse(value)));

export const oneOf = <const T>(...values: readonly T[]): Shape<T> =>
  such((value): value is T => values.some((one) => one === value));

export const nullOr =
  <T>(shape: Shape<T>): Shape<T | null> =>
  (value) =>
    value === null ? null : shape(value);

export const absentOr =
  <T>(shape: Shape<T>): Shape<T | undefined> =>
  (value) =>
    value === undefined ? undefined : shape(value);

/** Takes the other value for whatever doesn't fit, also for nothing at all. */
export const or =
  <T, Other>(shape: Shape<T>, other: Other): Shape<T | Other> =>
  (value) => {
    const read = shape(value);
    return read === unfit ? other : read;
  };

/** What doesn't fit is left out. */
export const maybe = <T>(shape: Shape<T>): Shape<T | undefined> => or(shape, undefined);

export const either =
  <Shapes extends readonly Shape<unknown>[]>(...shapes: Shapes): Shape<Sound<Shapes[number]>> =>
  (value) => {
    for (const shape of shapes) {
      const read = shape(value);
      if (read !== unfit) return read as Sound<Shapes[number]>;
    }
    return unfit;
  };

/** Each entry has to fit. */
export const listOf =
  <T>(shape: Shape<T>): Shape<readonly T[]> =>
  (value) => {
    if (!Array.isArray(value)) return unfit;
    const read = value.map(shape);
    return read.every(isFit) ? read : unfit;
  };

/** The entries that fit. Whatever is no list is an empty one. */
export const soundOf =
  <T>(shape: Shape<T>): Shape<readonly T[]> =>
  (value) =>
    Array.isArray(value) ? value.map(shape).filter(isFit) : [];

/** Of any names, with values that all fit. */
export const recordOf =
  <T>(shape: Shape<T>): Shape<Readonly<Record<string, T>>> =>
  (value) => {
    if (!fits(record, value)) return unfit;
    const read = Object.entries(value).map(([name, field]) => [name, shape(field)] as const);
    return read.every((entry): entry is readonly [string, T] => isFit(entry[1])) ? Object.fromEntries(read) : unfit;
  };

export const fields = <T extends object>(shapes: { readonly [Name in keyof T]-?: Shape<T[Name]> }): Shape<T> => {
  const named = Object.entries<Shape<unknown>>(shapes);
  return (value) => {
    if (!fits(record, value)) return unfit;
    const read: Record<string, unknown> = { ...value };
    for (const [name, shape] of named) {
      const field = shape(value[name]);
      if (field === unfit) return unfit;
      if (field === undefined) delete read[name];
      else read[name] = field;
    }
    return read as T;
  };
};
