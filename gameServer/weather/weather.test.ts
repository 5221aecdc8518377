import { expect, test } from 'vitest';
import { HALF_HOUR_MS, weatherAt } from './weather.ts';

const noon = Date.UTC(2026, 6, 1, 12);

test('nearby places have similar weather, and it changes slowly', () => {
  const difference = (lat: number, lon: number, now: number): number => {
    const [here, there] = [weatherAt({ lat: 50, lon: 8 + lon }, noon), weatherAt({ lat: 50 + lat, lon: 8 + lon }, now)];
    return Math.abs(here.badness - there.badness);
  };
  const places = Array.from({ length: 200 }, (_, i) => 1.7 * i);
  const average = (lat: number, minutes: number): number =>
    places.reduce((sum, lon) => sum + difference(lat, lon, noon + minutes * 60_000), 0) / places.length;
  expect(average(0.2, 0)).toBeLessThan(0.06);
  expect(average(0, 30)).toBeLessThan(0.15);
  expect(average(0, 30)).toBeGreaterThan(0);
  expect(average(0, 29)).toBe(0);
  expect(average(20, 0)).toBeGreaterThan(0.2);
});

test('temperatures are higher in summer, at the equator and in the afternoon', () => {
  const temperature = (lat: number, now = noon): number => weatherAt({ lat, lon: 0 }, now).temperature;
  expect(temperature(55)).toBeGreaterThan(temperature(55, Date.UTC(2026, 0, 1, 12)) + 8);
  expect(temperature(0)).toBeGreaterThan(temperature(75) + 15);
  expect(temperature(40, Date.UTC(2026, 6, 1, 15))).toBeGreaterThan(temperature(40, Date.UTC(2026, 6, 1, 3)));
});

test('no visibility needs more than the four digits that a weather report has for it', () => {
  // A visibility of just below 10 km is rare: in these eleven years, there are seven.
  const reports = Array.from({ length: 200_000 }, (_, i) => weatherAt({ lat: 0, lon: 0 }, noon + i * HALF_HOUR_MS));
  expect(reports.filter(({ visibilityM }) => visibilityM > 9999)).toEqual([]);
});
