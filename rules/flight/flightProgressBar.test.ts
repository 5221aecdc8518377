import { expect, test } from 'vitest';
import type { MissionPhase } from '../records/mission.ts';
import {
  type ClimbProgress,
  computeVisualStep,
  getPhaseStepState,
  type ProgressBarStep,
  updateClimbProgress,
} from './flightProgressBar.ts';

test.each<[phase: MissionPhase, groundSpeed: number, onGround: boolean, step: ProgressBarStep]>([
  ['IDLE', 20, true, 0],
  ['AT_DEPARTURE', 0.5, true, 0],
  ['AT_DEPARTURE', 1, true, 1],
  ['AT_DEPARTURE', 60, true, 1],
  ['AT_DEPARTURE', 51, false, 2],
  ['APPROACHING_ARRIVAL', 200, false, 5],
  ['INTER_STOP', 0, true, 6],
  ['COMPLETED', 0, true, 6],
])('in the phase %s at %d kt (on the ground: %s), the progress bar is at step %i', (phase, groundSpeed, onGround, step) => {
  expect(computeVisualStep(phase, { groundSpeed, onGround }, { belowSince: null, latched: false })).toBe(step);
});

test('the progress bar shows the cruise phase after half a minute without a climb, not counting pauses and gaps in the telemetry', () => {
  let climb: ClimbProgress = { climbState: { belowSince: null, latched: false }, levelMs: 0, countedAt: null };
  let at = 1_000_000;
  const fly = (seconds: number, verticalSpeed: number, paused = false) => {
    at += seconds * 1000;
    const sample = { verticalSpeed, onGround: false, receivedAt: at };
    // The page can hand over the same sample twice. The sample must count only once.
    for (const now of [at + 20, at + 40]) climb = updateClimbProgress(climb, 'IN_FLIGHT', sample, { now, paused });
    return computeVisualStep('IN_FLIGHT', sample, climb.climbState);
  };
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

  climb = updateClimbProgress(climb, 'APPROACHING_ARRIVAL', {}, { now: at });
  expect(fly(1, 400)).toBe(3);
});

test.each<[phase: MissionPhase, visualStep: ProgressBarStep, canComplete: boolean, states: string]>([
  ['IDLE', 0, false, 'next future future future future future future'],
  ['AT_DEPARTURE', 0, false, 'current next future future future future future'],
  ['IN_FLIGHT', 3, false, 'done done done current next future future'],
  ['INTER_STOP', 6, false, 'done done done done done done done'],
  ['APPROACHING_ARRIVAL', 5, true, 'done done done done done done current'],
])(
  'the progress bar marks steps as done, current, next or future (phase: %s, step: %i, ready to complete: %s)',
  (phase, visualStep, canComplete, states) => {
    expect([0, 1, 2, 3, 4, 5, 6].map((step) => getPhaseStepState(step, visualStep, phase, canComplete)).join(' ')).toBe(states);
  },
);
