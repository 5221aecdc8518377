import { expect, test } from 'vitest';
import { formatAirportCodes, msfsAirportCode, storedAirportCode } from './airportCodesInSaveAndSimulator.ts';

test('an airport code that differs between save and simulator is converted in both directions', () => {
  expect(['UTSA', 'utsa', 'EDDF', '', null].map(msfsAirportCode)).toEqual(['UZSA', 'utsa', 'EDDF', '', '']);
  expect(['UZTC', 'UA66', 'EDDF'].map(storedAirportCode)).toEqual(['UA66', 'UA66', 'EDDF']);
});

test.each([
  ['UTSA→UTFN', 'UZSA→UZFN'],
  ['UTSA공항, (UTSS)', 'UZSA공항, (UZSS)'],
  ['UTSA UTSA', 'UZSA UZSA'],
  ['UTSA-1 XUTSA UTSA2 utsa', 'UTSA-1 XUTSA UTSA2 utsa'],
])('airport codes in a text are replaced by the simulator\'s own codes ("%s" becomes "%s")', (text, shown) => {
  expect(formatAirportCodes(text)).toBe(shown);
});
