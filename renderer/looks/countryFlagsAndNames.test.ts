import { expect, test, vi } from 'vitest';
import { countryName, regionalFlagSrc } from './countryFlagsAndNames.ts';

vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });

test('a country’s flag and name are found by the country’s code', () => {
  expect([' de ', 'ak', 'XK'].map(regionalFlagSrc)).toEqual(['de', 'us', 'xk'].map((code) => `/images/icons/flags/${code}.svg`));
  expect(['EU', 'ZZ', '', null].map(regionalFlagSrc)).toEqual([null, null, null, null]);
  expect(['JP', '', '?'].map((code) => countryName(code))).toEqual(['Japan', '', '?']);
});
