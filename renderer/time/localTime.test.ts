import { expect, test } from 'vitest';
import { calcLocalStr, resolveUtcOffsetHours } from './localTime.ts';

test.each<[country: string | null, lat: number | null, lon: number | null, offset: number]>([
  ['US', 21.3, -157.9, -10],
  ['US', 61.2, -149.9, -9],
  ['US', 52.7, 174.1, -9],
  ['US', null, -157.9, -8],
  ['US', 40.6, -73.8, -5],
  ['US', 40.6, null, 0],
  ['CA', 45, -63, -5],
  ['CA', 45, -62.9, -4],
  ['AU', -25, 128.9, 8],
  ['AU', -25, 129, 9.5],
  ['AU', -25, 141, 10],
  ['BR', -5, -32.4, -2],
  ['BR', -5, -32.5, -3],
  ['BR', -5, -60, -4],
  ['BR', -5, -68, -5],
  ['RU', 55, 29.9, 2],
  ['RU', 55, 30, 3],
  ['RU', 55, 160, 12],
  ['RU', 64, -173, 12],
  ['IN', null, null, 5.5],
  ['KR', 37.5, -120, 9],
  ['??', 0, 100, 7],
  [null, 0, 7.5, 1],
  [null, 0, -7.5, 0],
  [null, 0, -22.5, -1],
  [null, null, null, 0],
])('in country %s, at latitude %s and longitude %s, the offset from UTC is %s hours', (country, lat, lon, offset) => {
  expect(resolveUtcOffsetHours(country, lat, lon)).toBe(offset);
});

test.each([
  [5.5, '12:00', '17:30'],
  [9.5, '23:30', '09:00'],
  [-5, '00:15', '19:15'],
  [5.75, '10:00', '15:45'],
  [0, '--:--', '00:00'],
])('with an offset of %s hours, %s UTC is %s local time', (offset, utc, local) => {
  expect(calcLocalStr(offset, utc)).toBe(local);
});
