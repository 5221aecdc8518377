import { expect, test } from 'vitest';
import { parseClouds, parseQnh, parseTemp, parseVis, parseWind } from './shortWeatherReportTexts.ts';

test.each([
  [
    'RKPU 300800Z 27015G25KT 9999 BKN012 OVC025 OVC100 15/09 Q1014',
    '270° 15G25kt',
    '>10km',
    'BKN 1200ft · OVC 2500ft',
    '15/09°C',
    '1014 hPa',
  ],
  ['KSEA 300800Z VRB03KT 1 1/2SM SCT030CB M02/M05 A2992', 'VRB 03kt', '1 1/2 SM', '---', '-02/-05°C', '29.92"Hg'],
  ['UUEE 300800Z 36010G20MPS 0800 NSC 01/M01 Q0998', '360° 19G39kt', '800m', 'Clear', '01/-01°C', '0998 hPa'],
  ['NZSP', '---', '---', '---', '---', '---'],
])('the weather report "%s" is split into short lines', (raw, ...lines) => {
  expect([parseWind, parseVis, parseClouds, parseTemp, parseQnh].map((parse) => parse(raw))).toEqual(lines);
});
