import { expect, test } from 'vitest';
import { decodeSqlText } from './databaseTextDecoding.ts';

test.each([
  ['Gimpo', 'Gimpo'],
  [Buffer.from('김포'), '김포'],
  [Buffer.from([0xc3, 0x28]), 'Ã('],
  [5, ''],
  [null, ''],
])('the database value %o is read as the string %j', (raw, text) => {
  expect(decodeSqlText(raw)).toBe(text);
});
