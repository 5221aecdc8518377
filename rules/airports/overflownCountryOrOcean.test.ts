import { expect, test } from 'vitest';
import { findAirspace } from './overflownCountryOrOcean.ts';

test.each([
  [37.5, 127, 'korea'],
  [40, -8, 'portugal'],
  [50.8, -0.3, 'uk'],
  [50.5, 1.6, 'france'],
  [40, -3, 'spain'],
  [-10, 20, 's_africa'],
  [45, -40, 'n_atlantic'],
  [10, -100, 'flying'],
  [-20, -100, 's_pacific'],
  [20, 175, 'n_pacific'],
])('the position %i° north, %i° east is in the airspace "%s"', (lat, lon, expected) => {
  expect(findAirspace({ lat, lon })).toBe(expected);
});
