import { expect, test } from 'vitest';
import { exampleSample as sample } from '../../rules/flight/testSample.ts';
import { standsAtAirport } from './departure.ts';

const airport = { lat: 0, lon: 0, type: 'medium_airport' } as const;
const north = (nm: number) => ({ latitude: (nm * 180) / (Math.PI * 3440.065) });

test.each<[string, object, boolean]>([
  ['seen 5 seconds ago', { at: 5000 }, true],
  ['seen longer ago', { at: 4999 }, false],
  ['seen in the future', { at: 10_001 }, false],
  ['at the edge of the airport', north(2.99), true],
  ['beyond it', north(3.01), false],
  ['nowhere', { latitude: Number.NaN }, false],
  ['moving slowly', { groundSpeed: 4.9 }, true],
  ['rolling', { groundSpeed: 5 }, false],
  ['moving at no speed at all', { groundSpeed: Number.NaN }, false],
  ['moving backwards', { groundSpeed: -1 }, false],
  ['in the air', { onGround: false }, false],
  ['moved by hand', { isSlewActive: true }, false],
])('a mission departs with an aircraft that stands at the airport: %s', (_, changes, expected) => {
  const seen = { ...sample, latitude: 0, longitude: 0, at: 10_000, ...changes };
  expect(standsAtAirport(seen, airport, 10_000)).toBe(expected);
  expect(standsAtAirport(seen, null, 10_000)).toBe(false);
});
