/*
 * Checks which of the seven steps the progress bar reaches in a phase, and how each step is then
 * displayed. The two tables use separate calls, while the test between them leads one clock and
 * one climb object through a longer flight, so its lines must stay in order.
 */
import { expect, test } from 'vitest';
import type { MissionPhase } from '../records/mission.ts';
import { computeVisualStep, getPhaseStepState, type VisualStep } from './progressSteps.ts';

const newClimb = () => ({ belowSince: null, latched: false });

// At the departure the telemetry decides: 0.5 kt still counts as standing, and 1 kt is taxiing. In
// the approach, at the stop and after completion, the phase alone sets the step.
test.each<[phase: MissionPhase, groundSpeed: number, onGround: boolean, step: VisualStep]>([
  ['IDLE', 20, true, 0],
  ['AT_DEPARTURE', 0.5, true, 0],
  ['AT_DEPARTURE', 1, true, 1],
  ['AT_DEPARTURE', 60, true, 1],
  ['AT_DEPARTURE', 51, false, 2],
  ['APPROACHING_ARRIVAL', 200, false, 5],
  ['INTER_STOP', 0, true, 6],
  ['COMPLETED', 0, true, 6],
])('in %s at %d kt (on the ground: %s) the bar is at step %i', (phase, groundSpeed, onGround, step) => {
  expect(computeVisualStep(phase, { groundSpeed, onGround }, newClimb(), { now: 0 })).toBe(step);
});

test('half a minute without a climb is cruise; gaps and pauses do not count, a climb begins it anew', () => {
  const climb = newClimb();
  let at = 1_000_000;
  // The clock moves on before the sample is stamped, so `seconds` is the distance from the
  // previous sample.
  const fly = (seconds: number, verticalSpeed: number, paused = false) => {
    at += seconds * 1000;
    const sample = { verticalSpeed, onGround: false, receivedAt: at };
    // The second screen asks with the same sample.
    computeVisualStep('IN_FLIGHT', sample, climb, { now: at + 20, paused });
    return computeVisualStep('IN_FLIGHT', sample, climb, { now: at + 40, paused });
  };
  // 499 is just below the climb threshold of 500 feet per minute. Only the last result is
  // returned.
  const flySeconds = (count: number) => Array.from({ length: count }, () => fly(1, 499)).at(-1);

  fly(1, 400);
  expect(flySeconds(29)).toBe(3);
  expect(fly(1, 500)).toBe(3);

  fly(1, 400);
  flySeconds(20);
  expect(fly(6, 400)).toBe(3);
  expect(fly(120, 400, true)).toBe(3);
  expect(fly(1, 400)).toBe(3);
  expect(flySeconds(9)).toBe(3);
  expect(flySeconds(1)).toBe(4);
  expect(fly(1, 2000)).toBe(4);

  computeVisualStep('APPROACHING_ARRIVAL', {}, climb, { now: at });
  expect(fly(1, 400)).toBe(3);
});

// In IDLE no step is current, and the first one is merely next. Readiness to complete overrides
// the visual step: at step 5 the approach is already done and the last step is current.
test.each<[phase: MissionPhase, visualStep: VisualStep, canComplete: boolean, states: string]>([
  ['IDLE', 0, false, 'next future future future future future future'],
  ['AT_DEPARTURE', 0, false, 'current next future future future future future'],
  ['IN_FLIGHT', 3, false, 'done done done current next future future'],
  ['INTER_STOP', 6, false, 'done done done done done done done'],
  ['APPROACHING_ARRIVAL', 5, true, 'done done done done done done current'],
])('the steps in %s at step %i, ready to complete: %s', (phase, visualStep, canComplete, states) => {
  expect([0, 1, 2, 3, 4, 5, 6].map((step) => getPhaseStepState(step, visualStep, phase, canComplete)).join(' ')).toBe(states);
});
