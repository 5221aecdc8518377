import { expect, test } from 'vitest';
import { parseMetar } from '../weather/metarsAndFlightCategories.ts';
import {
  ceilingText,
  isSnowing,
  mainPhenomena,
  pressureText,
  temperatureText,
  visibilityText,
  windText,
} from './weatherReportTexts.ts';

test.each([
  ['27012G22KT 9999 FEW035 15/09 Q1014', '← 270° 12kt G22', '10km+', '15° / 9°', '1014 hPa', '—'],
  ['VRB03KT CAVOK M05/M12 A2992', 'VRB 3kt', '—', '-5° / -12°', '1013 hPa', 'Clear'],
  ['02008KT 1/2SM BKN008 OVC015', '↑ 020° 8kt', '0.5SM', '—', '—', '800ft'],
  ['36005KT 10SM OVC120 SKC', '↑ 360° 5kt', '10SM+', '—', '—', '12,000ft'],
  ['4500', '—', '4.5km', '—', '—', '—'],
])('the home screen shows the figures of the weather report "%s" as short texts', (report, ...texts) => {
  const metar = parseMetar(`RKPU 300730Z ${report}`);
  const fields = [windText, visibilityText, temperatureText, pressureText].map((write) => write(metar));
  expect([...fields, ceilingText(metar, report)]).toEqual(texts);
});

test.each([
  ['-RA BR -RA HZ FG', ['-RA', 'BR', 'HZ'], false],
  ['-SHSN', ['-SHSN'], true],
  ['FZRA', ['FZRA'], true],
  ['CAVOK', [], false],
])('the home screen lists the weather phenomena in the report "%s"', (report, phenomena, snows) => {
  const metar = parseMetar(`RKPU 300730Z 27012KT ${report}`);
  expect(mainPhenomena(metar)).toEqual(phenomena);
  expect(isSnowing(metar)).toBe(snows);
});
