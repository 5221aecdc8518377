import { expect, test } from 'vitest';
import { formatAirportCodes, msfsAirportCode, storedAirportCode } from './airportCode.ts';

test('seven airports have a code of their own in the simulator', () => {
  expect(['UTSA', 'utsa', 'EDDF', '', null].map(msfsAirportCode)).toEqual(['UZSA', 'utsa', 'EDDF', '', '']);
  expect(['UZTC', 'UA66', 'EDDF'].map(storedAirportCode)).toEqual(['UA66', 'UA66', 'EDDF']);
});

test.each([
  ['UTSA→UTFN', 'UZSA→UZFN'],
  ['UTSA공항, (UTSS)', 'UZSA공항, (UZSS)'],
  ['UTSA UTSA', 'UZSA UZSA'],
  ['UTSA-1 XUTSA UTSA2 utsa', 'UTSA-1 XUTSA UTSA2 utsa'],
])('in a text, "%s" reads "%s"', (text, shown) => {
  expect(formatAirportCodes(text)).toBe(shown);
});
