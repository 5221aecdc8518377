import { expect, test } from 'vitest';
import { flightLogAircraftIdentity } from './aircraftIdentityForFlightLog.ts';

const flown = { matched: true, aircraft_id: 'SP002' };
const own = { aircraft_id: 'SP002', registration: 'HL1' };
test.each([
  [false, flown, own, 'SP002', 'HL1'],
  [false, flown, { ...own, aircraft_id: 'TP001' }, 'SP002', null],
  [false, { ...flown, matched: false }, own, 'SP002', 'HL1'],
  [false, null, null, 'unknown', null],
  [true, flown, own, 'SP002', null],
])(
  "the flight log names the flown aircraft (check ride: %s, recognised as: %j, company's aircraft: %j)",
  (isCheckRide, recognised, owned, aircraft_id, registration) => {
    expect(flightLogAircraftIdentity(isCheckRide, recognised, owned)).toEqual({ aircraft_id, registration });
  },
);

test("a check ride can't be logged when its aircraft wasn't recognised", () => {
  expect(() => flightLogAircraftIdentity(true, null, own)).toThrow('CHECK_RIDE_AIRCRAFT_MATCH_REQUIRED');
});
