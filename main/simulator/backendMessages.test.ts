import { expect, test } from 'vitest';
import { readBackendMessage } from './backendMessages.ts';

test.each([18, '18'])('a runway number is accepted as a number and as a string: %j', (number) => {
  const end = { number, designator: '' };
  const runway = { primary: end, secondary: end, lengthMeters: 900 };
  const approach = { type: 'ILS', runwayNumber: number, runwayDesignator: '' };
  const data = { requestId: 'r', ok: true, facility: { icao: 'RKSI', runways: [runway], approaches: [approach] } };
  expect(readBackendMessage(JSON.stringify({ type: 'airportFacilityResult', data }))).toMatchObject({
    data: { facility: { runways: [{ primary: { number: '18' } }], approaches: [{ runwayNumber: '18' }] } },
  });
});
