import { describe, expect, test } from 'vitest';
import type { FlightValidation } from '../records/missionProgress.ts';
import {
  checkpointFlightValidation,
  checkpointFlightValidationForShutdown,
  DEFAULT_FLIGHT_VALIDATION,
  evaluateFlightValidationSample,
  markFlightValidationDisconnected,
  requiredFlightDistanceNm,
  returnLegStartNm,
  startFlightValidationCheckpoint,
} from './flightValidation.ts';
import { haversineNm } from './greatCircle.ts';

const minutes = (count: number): number => count * 60_000;
const nmPerDegree = haversineNm(0, 0, 0, 1);
/** So many miles east of the departure. */
const east = (nm: number) => ({ lat: 0, lon: nm / nmPerDegree });

/** At the departure at 0 ms. */
const flying = (groundSpeed: number, simRate = 1): FlightValidation =>
  startFlightValidationCheckpoint({ position: east(0), at: 0, groundSpeed, simRate });

test('a flight of eight hours with gaps, fast and slow time is accepted to the end', () => {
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

describe('without a gap a step may be twice as long as the fastest flight, and always 20 NM', () => {
  test.each([
    { seconds: 1, simRate: 1, allowedNm: 20 },
    { seconds: 0.1, simRate: 0.5, allowedNm: 20 },
    { seconds: 10, simRate: 4, allowedNm: 22.222 },
  ])('$seconds s at rate $simRate: $allowedNm NM', ({ seconds, simRate, allowedNm }) => {
    const judge = (nm: number) =>
      evaluateFlightValidationSample({ state: flying(100), position: east(nm), at: seconds * 1000, simRate });
    expect(judge(0).thresholdNm).toBeCloseTo(allowedNm, 3);
    expect(judge(allowedNm - 0.01)).toMatchObject({ teleport: false, state: { lastValidatedAt: seconds * 1000 } });
    expect(judge(allowedNm + 0.01)).toMatchObject({ teleport: true, addedNm: 0, state: flying(100) });
  });
});

describe('after a gap the aircraft may be where its last speed could take it, and a third farther', () => {
  test.each([
    { name: 'two minutes closed, flown on', speed: 250, gapMs: minutes(2), movedNm: 8.33, passes: true },
    { name: 'too far for the speed', speed: 250, gapMs: minutes(2), movedNm: 10.9, passes: false },
    { name: 'parked and moved', speed: 0, gapMs: minutes(2), movedNm: 0.002, passes: false },
    { name: 'parked, not moved', speed: 0, gapMs: minutes(2), movedNm: 0.0005, passes: true },
    { name: 'faster now, seen by this program', speed: 0, now: 200, live: true, gapMs: minutes(2), movedNm: 8, passes: true },
    { name: 'faster now, after a restart', speed: 0, now: 200, gapMs: minutes(2), movedNm: 8, passes: false },
    { name: 'just within ten minutes', speed: 250, gapMs: minutes(10) - 1, movedNm: 0, passes: true },
    { name: 'after ten minutes, not even moved', speed: 250, gapMs: minutes(10), movedNm: 0, passes: false },
    { name: 'the clock was set back', speed: 250, gapMs: -minutes(1), movedNm: 0, passes: true },
  ])('$name', ({ speed, gapMs, movedNm, passes, now = 0, live = false }) => {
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
  });
});

test('the time to resume counts from the last trace of the flight', () => {
  const state = { ...flying(100), lastValidatedAt: 1000 };
  expect(checkpointFlightValidation(state, 4000)).toMatchObject({ checkpointAt: 1000, restartWindowAnchorAt: 9000 });
  expect(checkpointFlightValidationForShutdown(state, 4000)).toMatchObject({ checkpointAt: 1000, restartWindowAnchorAt: 4000 });

  const lost = markFlightValidationDisconnected(state, 4000);
  expect(lost).toMatchObject({ disconnectedAt: 4000, restartWindowAnchorAt: 4000 });
  expect(markFlightValidationDisconnected(lost, 9000)).toBe(lost);
  expect(evaluateFlightValidationSample({ state: lost, position: east(1), at: 9000 }).teleport).toBe(true);
});

test('the first sample is accepted wherever it is', () => {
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
  { name: 'both ends within their airports', takeoffNm: 1.2, endNm: 99.2, requiredNm: 78 },
  { name: 'take-off outside the departure airport', takeoffNm: 4, endNm: 99.2, requiredNm: 79.2 },
  { name: 'end outside the arrival airport', takeoffNm: 1.2, endNm: 94, requiredNm: 78.8 },
  { name: 'take-off not known', takeoffNm: undefined, endNm: 100, requiredNm: 77 },
])('required distance, $name: $requiredNm NM', ({ takeoffNm, endNm, requiredNm }) => {
  const required = requiredFlightDistanceNm({
    departure: { ...east(0), radiusNm: 3 },
    arrival: { ...east(100), radiusNm: 5 },
    currentPosition: east(endNm),
    takeoffPosition: takeoffNm === undefined ? null : east(takeoffNm),
  });
  expect(required).toBeCloseTo(requiredNm);
});

test.each([4, 20, 45, 100, 2000])('the way back of a round trip can be completed over %i NM', (legNm) => {
  const stop = { ...east(0), radiusNm: 5 };
  const home = { ...east(legNm), radiusNm: 2 };
  const startNm = returnLegStartNm(legNm) + 0.1;
  expect(startNm).toBeLessThan(legNm);

  const taken = { position: east(startNm), at: 0, groundSpeed: 300 };
  // What was flown since the stop counts.
  let state = { ...startFlightValidationCheckpoint(taken), totalFlownNm: startNm };
  for (const share of [0.3, 0.6, 1]) {
    const nm = startNm + (legNm - startNm) * share;
    state = evaluateFlightValidationSample({ state, position: east(nm), at: nm * 12_000 }).state;
  }
  const atHome = { departure: stop, arrival: home, currentPosition: east(legNm), takeoffPosition: state.takeoffPosition };
  expect(state.totalFlownNm).toBeGreaterThanOrEqual(requiredFlightDistanceNm(atHome));
});
