import { expect, test } from 'vitest';
import { airportWeatherIconKind } from './AirportWeatherMini.tsx';
import { phenIcon, windArrow } from './phenomenonAndWindIcons.ts';

test('weather phenomena and wind directions are shown as symbols', () => {
  const signs = { '+TSRA': '⛈', SHGS: '🌨', FZFG: '🌫', BR: '🌫', FZDZ: '🌧', '-DZ': '🌦', HZ: '😶‍🌫️', VCSH: '🌡' };
  for (const [phenomenon, sign] of Object.entries(signs)) expect(phenIcon(phenomenon)).toBe(sign);
  expect([350, 20, 22.5, 180, 270, 337.5, 360].map(windArrow).join('')).toBe('↑↑↗↓←↑↑');
  expect(airportWeatherIconKind({ weather: 'clear', time: 'evening' })).toBe('clear-day');
  expect(airportWeatherIconKind({ weather: 'clear', time: 'night' })).toBe('clear-night');
});
