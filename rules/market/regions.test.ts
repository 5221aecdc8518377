import { expect, test } from 'vitest';
import { getRegionCode } from './regions.ts';

test.each([
  ['US', 'US-AK', 'NA', -150, 'AK'],
  ['US', 'US-HI', 'OC', -157, 'NA'],
  ['RU', 'RU-PER', 'EU', 59.9, 'RU_W'],
  ['RU', 'RU-SVE', 'EU', 60, 'RU_E'],
  ['RU', 'RU-CHU', 'EU', -173, 'RU_E'],
  ['AU', 'AU-NSW', 'OC', 151, 'AU'],
  ['GL', 'GL-KU', 'NA', -50, 'GL'],
  ['ME', 'ME-16', 'EU', 19, 'EU_E'],
  ['SE', 'SE-AB', 'EU', 18, 'EU_N'],
  ['GR', 'GR-I', 'EU', 24, null],
  ['GR', 'GR-I', 'AS', 28, 'ME'],
  ['TW', 'TW-TAO', 'AS', 121, 'SEA'],
  ['FR', 'FR-GF', 'SA', -52, 'SA'],
  ['AQ', 'AQ-U-A', 'AN', 166, 'AQ'],
  ['KZ', 'KZ-ALA', 'AS', 77, null],
  ['', '', 'AF', 20, null],
])(
  'each airport belongs to a region of the used-aircraft market (country: %s, state: %s, continent: %s, longitude: %d°, region: %s)',
  (country, region, continent, lon, code) => {
    expect(getRegionCode(country, region, continent, lon)).toBe(code);
  },
);
