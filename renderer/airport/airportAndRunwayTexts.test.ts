import { expect, test } from 'vitest';
import {
  airportFacilityCountryName,
  airportFacilityText,
  feetText,
  formatRunwayEnd,
  formatVisualGuidance,
  runwayApproachTypes,
} from './airportAndRunwayTexts.ts';

test.each([
  [' Incheon ', 'Seoul', 'Incheon'],
  ['TT:AIRPORT.RKSI.name', ' Incheon ', 'Incheon'],
  ['Unknown', null, '—'],
  ['-', 'none', '—'],
])(
  'an airport’s name and region come from the simulator, or from the reference data if the simulator has none (simulator: %j, reference data: %j, shown: %s)',
  (own, known, text) => expect(airportFacilityText(own, known)).toBe(text),
);

test('countries, runway ends and lengths are shown in readable form, such as "09L" and "3,281 ft"', () => {
  expect(['kr', 'USA', 'Korea'].map(airportFacilityCountryName)).toEqual([
    expect.stringMatching(/Korea|대한민국/),
    'USA',
    'Korea',
  ]);
  expect([formatRunwayEnd('9', 'L'), formatRunwayEnd('9', ''), formatRunwayEnd('27', 'WATER')]).toEqual([
    '09L',
    '09',
    '27 WATER',
  ]);
  expect([feetText(1000), feetText(null)]).toEqual(['3,281 ft', '—']);
});

test('the guidance lights and approaches of a runway end are listed without duplicates', () => {
  expect(['PAPI 4/None/ PAPI 4', 'none', undefined].map(formatVisualGuidance)).toEqual(['PAPI 4', 'None', 'None']);
  const approach = (type: string, runwayDesignator: string) => ({ type, runwayNumber: '9', runwayDesignator });
  const approaches = [approach('ILS', 'L'), approach('ILS', 'L'), approach('RNAV', 'L'), approach('VOR', 'R'), approach('', 'L')];
  expect(runwayApproachTypes(approaches, '9', 'L')).toEqual(['ILS', 'RNAV']);
});
