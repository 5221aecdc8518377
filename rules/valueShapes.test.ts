import { expect, test } from 'vitest';
import {
  absentIfUnfit,
  either,
  fittingEntries,
  listOf,
  nonEmptyText,
  nullOr,
  number,
  oneOf,
  parseAndCheckJson,
  shapeWithFields,
  text,
  withDefault,
} from './valueShapes.ts';

const crew = shapeWithFields({ name: nonEmptyText, hours: withDefault(number, 0), rank: absentIfUnfit(oneOf('CAPT', 'FO')) });

test.each([
  [
    'a missing field gets its default, and an unknown field stays',
    crew,
    { name: 'A', pets: 2 },
    { name: 'A', hours: 0, pets: 2 },
  ],
  ['an optional field of the wrong type is left out', crew, { name: 'A', hours: 1, rank: 7 }, { name: 'A', hours: 1 }],
  ['a record without a required field is refused', crew, { hours: 1 }, null],
  ["a list doesn't count as a record", crew, [], null],
  ["a list is refused if one of its entries doesn't fit", listOf(crew), [{ name: 'A' }, {}], null],
  ["a list can be read without the entries that don't fit", fittingEntries(number), [1, 'two', null, 3], [1, 3]],
  ['a missing list can be read as an empty one', fittingEntries(number), undefined, []],
  ['null is kept where it is allowed', shapeWithFields({ hub: nullOr(text) }), { hub: null }, { hub: null }],
  [
    'of two shapes, the first that fits is used',
    either(shapeWithFields({ ok: oneOf(true) }), shapeWithFields({ code: text })),
    { code: 'NO' },
    { code: 'NO' },
  ],
])('stored JSON is checked against a schema: %s', (_, shape, value, read) => {
  expect(parseAndCheckJson(JSON.stringify({ value }), shapeWithFields({ value: shape as never }))?.value ?? null).toEqual(read);
});

test.each([undefined, null, '', '{"half', 7])('stored JSON that is missing or damaged is read as null: %j', (stored) => {
  expect(parseAndCheckJson(stored, crew)).toBeNull();
});
