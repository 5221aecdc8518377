import { expect, test } from 'vitest';
import { shouldPlayTodAlert } from './soundsFromTopOfDescent.ts';

const cruise = {
  alreadyPlayed: false,
  onGround: false,
  remainingNm: 112,
  currentAltitudeFt: 35_000,
  destinationElevationFt: 1000,
};
test.each([
  [{}, true],
  [{ remainingNm: 112.1 }, false],
  [{ alreadyPlayed: true }, false],
  [{ onGround: true, remainingNm: 3 }, false],
  [{ remainingNm: Number.NaN }, false],
  [{ currentAltitudeFt: 500, destinationElevationFt: 600, remainingNm: 10 }, true],
])(
  'a chime tells the player once that it is time to descend (differences from a flight that has just reached this point: %j, chime plays: %s)',
  (change, plays) => expect(shouldPlayTodAlert({ ...cruise, ...change })).toBe(plays),
);
