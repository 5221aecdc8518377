import { expect, test } from 'vitest';
import { parseFlightCategory, parseMetar, parseMetarTemp } from './metarsAndFlightCategories.ts';

test.each([
  ['BKN004 OVC030 9999', 'LIFR'],
  ['9999 OVC005', 'IFR'],
  ['9999 OVC029', 'MVFR'],
  ['9999 OVC030', 'VFR'],
  ['9999 BKN020CB', 'VFR'],
  ['8000 SCT020', 'MVFR'],
  ['8047 SCT020', 'VFR'],
  ['4828 NSC', 'IFR'],
  ['1609 NSC', 'LIFR'],
  ['CAVOK OVC003', 'VFR'],
  ['1 1/2SM BR', 'IFR'],
  ['M1/4SM FG', 'LIFR'],
  ['P6SM SCT250 A3002', 'VFR'],
  ['5SM BKN035', 'VFR'],
  ['AUTO A3002 Q1013', 'VFR'],
  ['//// R25L/0600 FG VV///', 'LIFR'],
  ['9999 R25L/0600', 'VFR'],
])('the weather "%s" has the flight category %s', (weather, category) => {
  expect(parseFlightCategory(`KSEA 121651Z 27010KT ${weather}`)).toBe(category);
});

test('a missing weather report counts as good weather', () => {
  for (const report of [null, ' ', '---']) expect(parseFlightCategory(report)).toBe('VFR');
  expect(parseMetar(null)).toEqual({
    ...Object.fromEntries(Object.keys(parseMetar('')).map((key) => [key, null])),
    phenomena: [],
  });
});

test('wind, visibility, temperature, pressure and clouds are read from a weather report', () => {
  expect(parseMetar('RKSI 121630Z 27012G25KT 3000 R24/1200 -SHRA BR BKN014 OVC008 M05/M12 Q1016')).toEqual({
    windDir: 270,
    windSpeed: 12,
    windGust: 25,
    visM: 3000,
    visSm: 3000 / 1609.34,
    tempC: -5,
    dewC: -12,
    altHpa: 1016,
    phenomena: ['-SHRA', 'BR'],
    ceilingFt: 800,
  });
  expect(parseMetar('KSEA 121653Z VRB03KT 10SM +TSRA VCSH RERA 00/M01 A3002')).toMatchObject({
    windDir: 'VRB',
    windSpeed: 3,
    windGust: null,
    visM: null,
    visSm: 10,
    tempC: 0,
    dewC: -1,
    altHpa: 1017,
    phenomena: ['+TSRA', 'VCSH'],
    ceilingFt: null,
  });
  expect(parseMetar('UUEE 121630Z 27008MPS CAVOK').windSpeed).toBe(16);
  expect(parseMetarTemp('UUEE 121630Z 27008MPS CAVOK')).toBeNull();
});

test("an airport's code is not read as weather", () => {
  expect(parseMetar('FZRA 121630Z 00000KT 9999 NSC 31/20 Q1010').phenomena).toEqual([]);
});
