import { expect, test } from 'vitest';
import { either, fields, listOf, maybe, nullOr, number, oneOf, or, readStored, soundOf, text, word } from './shapes.ts';

const crew = fields({ name: word, hours: or(number, 0), rank: maybe(oneOf('CAPT', 'FO')) });

test.each([
  [
    'what is missing takes its agreed value, and what nobody named stays',
    crew,
    { name: 'A', pets: 2 },
    { name: 'A', hours: 0, pets: 2 },
  ],
  ['what may be missing is left out when it is something else', crew, { name: 'A', hours: 1, rank: 7 }, { name: 'A', hours: 1 }],
  ['without what it needs a record is none', crew, { hours: 1 }, null],
  ['a list is no record', crew, [], null],
  ['a list whose entries must all fit', listOf(crew), [{ name: 'A' }, {}], null],
  ['a list that keeps what fits', soundOf(number), [1, 'two', null, 3], [1, 3]],
  ['no list, no entries', soundOf(number), undefined, []],
  ['null may be a value', fields({ hub: nullOr(text) }), { hub: null }, { hub: null }],
  ['the first that fits', either(fields({ ok: oneOf(true) }), fields({ code: text })), { code: 'NO' }, { code: 'NO' }],
])('%s', (_, shape, value, read) => {
  expect(readStored(JSON.stringify({ value }), fields({ value: shape as never }))?.value ?? null).toEqual(read);
});

test.each([undefined, null, '', '{"half', 7])('a column that holds %j has nothing to give', (stored) => {
  expect(readStored(stored, crew)).toBeNull();
});
