import { expect, test } from 'vitest';
import type { Runway } from '../../rules/records/airports.ts';
import { nameRunways } from './runwayNames.ts';

test.each<[string, string | null, string | null]>([
  ['05R/23L', '05R', '23L'],
  ['9/27', null, null],
  ['36/18', 'N', 'S'],
  ['36U/18U', '36U', null],
  ['16/34', '161', '341'],
  ['9L/27R', null, '27R'],
])('a runway is named %s in the simulator if the airport data call its ends %s and %s', (name, le_ident, he_ident) => {
  const runway: Runway = { le_ident, he_ident, length_ft: 3000, width_ft: null, surface: null, lighted: 0 };
  const unknown = { ...runway, le_ident: null, he_ident: null };
  const named = nameRunways([runway, unknown, unknown, runway]).flatMap(({ primary, secondary }) => [primary, secondary]);
  const [low, high, ...others] = named.map(({ number, designator }) => `${number}${designator}`);
  expect(`${low}/${high}`).toBe(name.replace(/^0/, ''));
  // Two runways of one airport never have the same name.
  expect(new Set([low, high, ...others]).size).toBe(8);
});
