/** Functions that check the values in a request. Each returns the value with its type, or refuses the request. */
import { sanitiseName } from '../rules/sanitiseName.ts';
import { invalidRequest } from './refusals.ts';

export type RequestValueCheck<Value> = (value: unknown, name?: string) => Value;

const kind =
  <Value>(accepts: (value: unknown) => boolean): RequestValueCheck<Value> =>
  (value, name = 'body') => {
    if (!accepts(value)) throw invalidRequest(name);
    return value as Value;
  };

export const text = kind<string>((value) => typeof value === 'string' && value !== '');
/** Checks the name of a player or a company, and removes invisible characters from it. */
export const playerOrCompanyName: RequestValueCheck<string> = (value, field) => text(sanitiseName(text(value, field)), field);
export const number = kind<number>(Number.isFinite);
export const wholeNumber = kind<number>(Number.isSafeInteger);
/** Accepts only whole numbers from 1 on, such as amounts of money and quantities. */
export const positiveWholeNumber = kind<number>((value) => Number.isSafeInteger(value) && Number(value) > 0);
export const trueOrFalse = kind<boolean>((value) => typeof value === 'boolean');

export const oneOf = <const Value extends string | number>(...values: readonly Value[]): RequestValueCheck<Value> =>
  kind((value) => (values as readonly unknown[]).includes(value));

/** Returns null for a missing value or null, and checks any other value with `check`. */
export const nullable =
  <Value>(check: RequestValueCheck<Value>): RequestValueCheck<Value | null> =>
  (value, name) =>
    value === undefined || value === null ? null : check(value, name);

export const optional =
  <Value>(check: RequestValueCheck<Value>): RequestValueCheck<Value | undefined> =>
  (value, name) =>
    value === undefined || value === null ? undefined : check(value, name);

export const arrayOf =
  <Value>(check: RequestValueCheck<Value>): RequestValueCheck<readonly Value[]> =>
  (value, name = 'body') => {
    if (!Array.isArray(value)) throw invalidRequest(name);
    return value.map((item, index) => check(item, `${name}[${index}]`));
  };

type Fields = Readonly<Record<string, RequestValueCheck<unknown>>>;
type Optional<Shape extends Fields> = {
  [Name in keyof Shape]: undefined extends ReturnType<Shape[Name]> ? Name : never;
}[keyof Shape];
type Checked<Shape extends Fields> = { readonly [Name in Exclude<keyof Shape, Optional<Shape>>]: ReturnType<Shape[Name]> } & {
  readonly [Name in Optional<Shape>]?: ReturnType<Shape[Name]>;
};

/** Checks a record, and returns only the fields that `shape` names. */
export const objectWithFields =
  <Shape extends Fields>(shape: Shape): RequestValueCheck<Checked<Shape>> =>
  (value, name) => {
    if (typeof value !== 'object' || value === null || Array.isArray(value)) throw invalidRequest(name ?? 'body');
    const record = new Map(Object.entries(value));
    const checked = Object.entries(shape).map(([key, check]) => [key, check(record.get(key), name ? `${name}.${key}` : key)]);
    return Object.fromEntries(checked);
  };

/** Checks a record with `check`, but returns all of its fields, even those that `check` leaves out. */
export const keepUncheckedFieldsToo =
  <Value>(check: RequestValueCheck<unknown>): RequestValueCheck<Value> =>
  (value, name) => {
    check(value, name);
    return value as Value;
  };

/** For calls without parameters. */
export const noParameters = objectWithFields({});
