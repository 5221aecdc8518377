import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { countryName, regionalFlagSrc } from '../looks/countryFlagsAndNames.ts';
import { airportWeatherIconKind } from './AirportWeatherMini.tsx';
import { calcLocalStr, getLocalTimeOfDay } from './airportTime.ts';
import { phenIcon, windArrow } from './phenomenonAndWindIcons.ts';
import { getWeatherBg } from './screenBackgroundsByWeather.ts';

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('the home screen’s picture depends on the airport’s size and runway surface, the time of day and the weather', () => {
  expect(getWeatherBg('small_airport', ['SN'], ['GRASS', 'Asphalt'], 'night')).toBe(
    '/images/bgimage/airports/small_asphalt/bg_small_night_snow.jpg',
  );
  expect(getWeatherBg('small_airport', ['-SHRA'], ['GRASS'], 'day')).toBe('/images/bgimage/airports/small/bg_small_day_rain.jpg');
  expect(getWeatherBg('medium_airport', ['BR'], ['ASP'], 'evening')).toBe('/images/bgimage/medium/bg_medium_evening_clear.jpg');
  expect(getWeatherBg(null, [], [], 'day')).toBe('/images/bgimage/airports/small/bg_small_day_clear.jpg');
});

test('weather phenomena and wind directions are shown as symbols', () => {
  const signs = { '+TSRA': '⛈', SHGS: '🌨', FZFG: '🌫', BR: '🌫', FZDZ: '🌧', '-DZ': '🌦', HZ: '😶‍🌫️', VCSH: '🌡' };
  for (const [phenomenon, sign] of Object.entries(signs)) expect(phenIcon(phenomenon)).toBe(sign);
  expect([350, 20, 22.5, 180, 270, 337.5, 360].map(windArrow).join('')).toBe('↑↑↗↓←↑↑');
  expect(airportWeatherIconKind({ weather: 'clear', time: 'evening' })).toBe('clear-day');
  expect(airportWeatherIconKind({ weather: 'clear', time: 'night' })).toBe('clear-night');
});

test.each([
  ['18:59', 'night'],
  ['19:00', 'evening'],
  ['21:00', 'day'],
  ['08:30', 'day'],
  ['09:00', 'evening'],
  ['12:00', 'night'],
])('the time of day in a cockpit follows the local clock: at %s UTC it is %s in Korea', (time, expected) => {
  vi.setSystemTime(`2026-05-01T${time}:00Z`);
  expect(getLocalTimeOfDay('KR', null, null)).toBe(expected);
});

test('an airport’s local time follows its country, or its longitude if the country is unknown', () => {
  expect(calcLocalStr('KR', 35, 129, '23:30')).toBe('08:30');
  expect(calcLocalStr(null, null, -74, '03:10')).toBe('22:10');
});

test('a country’s flag and name are found by the country’s code', () => {
  expect([' de ', 'ak', 'XK'].map(regionalFlagSrc)).toEqual(['de', 'us', 'xk'].map((code) => `/images/icons/flags/${code}.svg`));
  expect(['EU', 'ZZ', '', null].map(regionalFlagSrc)).toEqual([null, null, null, null]);
  expect(['JP', '', '?'].map((code) => countryName(code))).toEqual(['Japan', '', '?']);
});
