import { describe, expect, test } from 'vitest';
import type { FlightValidation } from '../records/missionProgress.ts';
import { haversineNm } from './greatCircle.ts';
import {
  checkpointFlightValidation,
  checkpointFlightValidationForShutdown,
  DEFAULT_FLIGHT_VALIDATION,
  evaluateFlightValidationSample,
  getStopoverRadiusNm,
  markFlightValidationDisconnected,
  requiredFlightDistanceNm,
  startFlightValidationCheckpoint,
} from './resumableFlightValidation.ts';

const minutes = (count: number): number => count * 60_000;
const nmPerDegree = haversineNm(0, 0, 0, 1);
/** Returns the position `nm` nautical miles east of the departure airport. */
const east = (nm: number) => ({ lat: 0, lon: nm / nmPerDegree });

/** Returns the record of a flight that begins at the departure airport, at 0 ms. */
const flying = (groundSpeed: number, simRate = 1): FlightValidation =>
  startFlightValidationCheckpoint({ position: east(0), at: 0, groundSpeed, simRate });

test('a flight of eight hours stays valid despite gaps in the telemetry, time acceleration and slow motion', () => {
  let state = flying(140);
  let flownNm = 0;
  let at = 0;
  const teleports: number[] = [];
  for (let step = 0; step < 8 * 3600; step++) {
    const simRate = step % 7000 < 1000 ? 16 : step % 5000 < 200 ? 0.25 : 1;
    const isLost = step > 0 && step % 4000 === 0;
    const seconds = isLost ? 400 : 1;
    at += seconds * 1000;
    flownNm += (480 * simRate * seconds) / 3600;
    const evaluated = evaluateFlightValidationSample({
      state: isLost ? markFlightValidationDisconnected(state, at - 399_000) : state,
      position: east(flownNm),
      at,
      groundSpeed: 480,
      simRate,
      liveRecovery: true,
    });
    if (evaluated.teleport) teleports.push(step);
    state = evaluated.state;
  }
  expect(teleports).toEqual([]);
  expect(state.totalFlownNm).toBeCloseTo(flownNm, 3);
  expect(state.disconnectedAt).toBeNull();
});

describe('between two telemetry samples, an aircraft can always move up to 20 NM, and farther only at a speed of up to 2000 kt', () => {
  test.each([
    { seconds: 1, simRate: 1, allowedNm: 20 },
    { seconds: 0.1, simRate: 0.5, allowedNm: 20 },
    { seconds: 10, simRate: 4, allowedNm: 22.222 },
  ])('in $seconds s at the simulation rate $simRate, an aircraft can move $allowedNm NM', ({ seconds, simRate, allowedNm }) => {
    const judge = (nm: number) =>
      evaluateFlightValidationSample({ state: flying(100), position: east(nm), at: seconds * 1000, simRate });
    expect(judge(0).thresholdNm).toBeCloseTo(allowedNm, 3);
    expect(judge(allowedNm - 0.01)).toMatchObject({ teleport: false, state: { lastValidatedAt: seconds * 1000 } });
    expect(judge(allowedNm + 0.01)).toMatchObject({ teleport: true, addedNm: 0, state: flying(100) });
  });
});

describe('after a gap in the telemetry, a movement is accepted if it is up to 30 % farther than the last known speed allows', () => {
  test.each([
    { name: 'program closed for two minutes, aircraft flown on', speed: 250, gapMs: minutes(2), movedNm: 8.33, passes: true },
    { name: 'moved too far for its speed', speed: 250, gapMs: minutes(2), movedNm: 10.9, passes: false },
    { name: 'parked, but moved', speed: 0, gapMs: minutes(2), movedNm: 0.002, passes: false },
    { name: 'parked, and not moved', speed: 0, gapMs: minutes(2), movedNm: 0.0005, passes: true },
    {
      name: 'faster after the gap, without a restart of the program',
      speed: 0,
      now: 200,
      live: true,
      gapMs: minutes(2),
      movedNm: 8,
      passes: true,
    },
    {
      name: 'faster after the gap, with a restart of the program',
      speed: 0,
      now: 200,
      gapMs: minutes(2),
      movedNm: 8,
      passes: false,
    },
    { name: 'a gap just short of ten minutes', speed: 250, gapMs: minutes(10) - 1, movedNm: 0, passes: true },
    { name: 'a gap of ten minutes, without any movement', speed: 250, gapMs: minutes(10), movedNm: 0, passes: false },
    { name: 'clock set back during the gap', speed: 250, gapMs: -minutes(1), movedNm: 0, passes: true },
  ])(
    'a movement during a gap in the telemetry is accepted only if the aircraft could have flown that far in that time ($name)',
    ({ speed, gapMs, movedNm, passes, now = 0, live = false }) => {
      const { teleport, state } = evaluateFlightValidationSample({
        state: flying(speed),
        position: east(movedNm),
        at: gapMs,
        groundSpeed: now,
        discontinuity: true,
        liveRecovery: live,
      });
      expect(teleport).toBe(!passes);
      if (passes) expect(state.totalFlownNm).toBeCloseTo(movedNm);
    },
  );
});

test('the time limit for resuming an interrupted flight starts at the interruption', () => {
  const state = { ...flying(100), lastValidatedAt: 1000 };
  expect(checkpointFlightValidation(state, 4000)).toMatchObject({ checkpointAt: 1000, restartWindowAnchorAt: 9000 });
  expect(checkpointFlightValidationForShutdown(state, 4000)).toMatchObject({ checkpointAt: 1000, restartWindowAnchorAt: 4000 });

  const lost = markFlightValidationDisconnected(state, 4000);
  expect(lost).toMatchObject({ disconnectedAt: 4000, restartWindowAnchorAt: 4000 });
  expect(markFlightValidationDisconnected(lost, 9000)).toBe(lost);
  expect(evaluateFlightValidationSample({ state: lost, position: east(1), at: 9000 }).teleport).toBe(true);
});

test('the first sample of a flight is accepted wherever the aircraft is', () => {
  const sample = { position: east(5000), at: 7, groundSpeed: -3, simRate: 0.5 };
  const evaluated = evaluateFlightValidationSample({ ...sample, state: DEFAULT_FLIGHT_VALIDATION, discontinuity: true });
  expect(evaluated).toMatchObject({ teleport: false, addedNm: 0, thresholdNm: 20 });
  expect(evaluated.state).toMatchObject({
    totalFlownNm: 0,
    lastNormalPosition: east(5000),
    lastGroundSpeedKts: 0,
    lastSimRate: 1,
  });
});

test.each([
  { name: 'take-off and end within their airports', takeoffNm: 1.2, endNm: 99.2, requiredNm: 78 },
  { name: 'take-off outside the departure airport', takeoffNm: 4, endNm: 99.2, requiredNm: 79.2 },
  { name: 'end outside the arrival airport', takeoffNm: 1.2, endNm: 94, requiredNm: 78.8 },
  { name: 'take-off not known', takeoffNm: undefined, endNm: 100, requiredNm: 77 },
])('a landing counts only after a flight of at least $requiredNm NM ($name)', ({ takeoffNm, endNm, requiredNm }) => {
  const required = requiredFlightDistanceNm({
    departure: { ...east(0), radiusNm: 3 },
    arrival: { ...east(100), radiusNm: 5 },
    currentPosition: east(endNm),
    takeoffPosition: takeoffNm === undefined ? null : east(takeoffNm),
  });
  expect(required).toBeCloseTo(requiredNm);
});

test.each([4, 20, 45, 100, 2000])(
  'the return flight of a round trip is long enough for its landing to count (distance: %i NM)',
  (legNm) => {
    const stop = { ...east(0), radiusNm: 5 };
    const home = { ...east(legNm), radiusNm: 2 };
    const startNm = getStopoverRadiusNm(legNm) + 0.1;
    expect(startNm).toBeLessThan(legNm);

    const taken = { position: east(startNm), at: 0, groundSpeed: 300 };
    // The game begins to record the way back when the aircraft is `startNm` away from the stopover, and counts this distance as
    // flown.
    let state = { ...startFlightValidationCheckpoint(taken), totalFlownNm: startNm };
    for (const share of [0.3, 0.6, 1]) {
      const nm = startNm + (legNm - startNm) * share;
      state = evaluateFlightValidationSample({ state, position: east(nm), at: nm * 12_000 }).state;
    }
    const atHome = { departure: stop, arrival: home, currentPosition: east(legNm), takeoffPosition: state.takeoffPosition };
    expect(state.totalFlownNm).toBeGreaterThanOrEqual(requiredFlightDistanceNm(atHome));
  },
);
