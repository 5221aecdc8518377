/*
 * Runs `readRequest` on one set of field shapes, first with requests that fit and then with ones
 * that don't, to pin down both the returned fields and the name in the refusal.
 */
import { expect, test } from 'vitest';
import {
  absentIfNull,
  listOf,
  nonEmptyText,
  nullIfAbsent,
  number,
  partlyCheckedObject,
  shapeWithOnlyFields,
} from '../rules/valueShapes.ts';
import { readRequest } from './readRequest.ts';

const fields = {
  icao: nonEmptyText,
  crew: nullIfAbsent(shapeWithOnlyFields({ captain: nonEmptyText })),
  seconds: absentIfNull(number),
  offers: listOf(partlyCheckedObject<{ route: { nm: number } }>({ route: shapeWithOnlyFields({ nm: number }) })),
};
const offer = { route: { nm: 5 }, pay: 7 };

test('a request is read without its unknown fields, except in records that are only partly checked', () => {
  const request = { icao: 'RKSI', crew: { captain: 'a', age: 50 }, seconds: null, offers: [offer], cheat: true };
  // `toStrictEqual` tells an absent key from an undefined one, so `seconds: null` has to vanish
  // entirely.
  expect(readRequest(fields, request)).toStrictEqual({ icao: 'RKSI', crew: { captain: 'a' }, offers: [offer] });
  expect(readRequest(fields, { icao: 'RKSI', offers: [] })).toStrictEqual({ icao: 'RKSI', crew: null, offers: [] });
});

// In the list of three offers the last is wrong as well, but the first fault in order is named.
// For a bare array no field can be named, so `body` stands in.
test.each([
  ['icao', { offers: [] }],
  ['icao', { icao: '', offers: [] }],
  ['crew.captain', { icao: 'RKSI', crew: { captain: 7 }, offers: [] }],
  ['seconds', { icao: 'RKSI', seconds: '5', offers: [] }],
  ['offers', { icao: 'RKSI', offers: offer }],
  ['offers[1].route.nm', { icao: 'RKSI', offers: [offer, { route: { nm: Number.NaN } }, {}] }],
  ['body', []],
])('a refusal names the value that is wrong: %s', (message, request) => {
  expect(() => readRequest(fields, request)).toThrow(expect.objectContaining({ status: 400, code: 'INVALID_REQUEST', message }));
});
