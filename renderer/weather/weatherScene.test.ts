import { expect, test } from 'vitest';
import { parseServerTimeMs } from '../../rules/times.ts';
import { resolveTime, resolveWeatherScene } from './weatherScene.ts';

test.each([
  ['-SHRA BKN020', 'rain', 'rain', true],
  ['FZRA OVC010', 'snow', 'snow', false],
  ['RASN TS', 'snow', 'snow', false],
  ['VCTS SCT030', 'thunder', 'rain', true],
  ['9999 BKN020CB', 'thunder', 'rain', true],
  ['BR OVC010', 'fog', 'calm', false],
  ['CAVOK BKN050', 'clear', 'calm', false],
  ['RERA DRSN BKN020TCU', 'clear', 'calm', false],
  ['FEW010 SCT020 OVC100', 'cloudy', 'calm', false],
  ['FEW010 SCT020', 'partly', 'calm', false],
])(
  'a weather report that contains "%s" is shown as this kind of weather: %s',
  (report, weather, backgroundWeather, isRaining) => {
    // FZRA is the code of an airport, Manono in the Congo. It must not be read as freezing rain.
    const rawMetar = `FZRA 121630Z 27010KT ${report} 12/04 Q1016`;
    expect(resolveWeatherScene({ rawMetar, lon: 0 })).toMatchObject({ weather, backgroundWeather, isRaining });
  },
);

test('without a weather report, the background picture shows calm weather', () => {
  expect(resolveWeatherScene({ rawMetar: null, lon: null })).toMatchObject({ weather: 'none', backgroundWeather: 'calm' });
});

test.each([
  [127, '08:00', 'day'],
  [127, '09:00', 'evening'],
  [127, '13:00', 'night'],
  [127, '20:59', 'night'],
  [127, '22:00', 'day'],
  [null, '06:00', 'day'],
  [-7.5, '17:00', 'evening'],
  [-7.5, '16:59', 'day'],
  [7.5, '16:00', 'evening'],
  [-179, '05:59', 'evening'],
])('at the longitude %s°, the time of day at %s UTC is "%s"', (lon, time, expected) => {
  expect(resolveTime(lon, parseServerTimeMs(`2026-05-01T${time}:00Z`))).toBe(expected);
});
