import { expect, test } from 'vitest';
import { exampleTelemetry as sample } from '../../rules/flight/testTelemetry.ts';
import { isAircraftStandingAtAirport } from './departure.ts';

const airport = { lat: 0, lon: 0, type: 'medium_airport' } as const;
const north = (nm: number) => ({ latitude: (nm * 180) / (Math.PI * 3440.065) });

test.each<[string, object, boolean]>([
  ['accepted when seen 5 seconds ago', { at: 5000 }, true],
  ['refused when seen more than 5 seconds ago', { at: 4999 }, false],
  ['refused when seen in the future', { at: 10_001 }, false],
  ['accepted 2.99 nautical miles from the airport', north(2.99), true],
  ['refused 3.01 nautical miles from the airport', north(3.01), false],
  ['refused without a position', { latitude: Number.NaN }, false],
  ['accepted below 5 knots', { groundSpeed: 4.9 }, true],
  ['refused at 5 knots', { groundSpeed: 5 }, false],
  ['refused without a speed', { groundSpeed: Number.NaN }, false],
  ['refused when moving backwards', { groundSpeed: -1 }, false],
  ['refused in the air', { onGround: false }, false],
  ['refused while the player moves it in slew mode', { isSlewActive: true }, false],
])(
  "a mission can depart only if the simulator's aircraft stands at the departure airport: the aircraft is %s",
  (_, changes, expected) => {
    const seen = { ...sample, latitude: 0, longitude: 0, at: 10_000, ...changes };
    expect(isAircraftStandingAtAirport(seen, airport, 10_000)).toBe(expected);
    expect(isAircraftStandingAtAirport(seen, null, 10_000)).toBe(false);
  },
);
