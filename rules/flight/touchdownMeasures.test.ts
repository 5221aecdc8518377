import { expect, test } from 'vitest';
import { exampleTelemetry } from './testTelemetry.ts';
import {
  createLandingGPeakCapture,
  detectTouchdown,
  formatLandingTelemetry,
  type LandingFpmRing,
  landingFpmAtTouchdown,
  pushLandingFpmSample,
  touchdownFpm,
  updateLandingGPeakCapture,
} from './touchdownMeasures.ts';

const received = { receivedAt: 0, receivedMonotonicAt: 0, simStateAtReceipt: 1, simSessionActiveAtReceipt: true };
const inAir = { ...exampleTelemetry, ...received, onGround: false, agl: 10 };
const landing = {
  previous: inAir,
  sample: { ...exampleTelemetry, ...received, receivedMonotonicAt: 50 },
  wasOnGround: false,
  phase: 'IN_FLIGHT',
  isCheckRide: false,
} as const;
const late = { ...landing.sample, receivedMonotonicAt: 1000 };

test.each<[string, Partial<Parameters<typeof detectTouchdown>[0]>, touchedDown: boolean, isMeasured: boolean]>([
  ['a landing', {}, true, true],
  ['a landing after a short gap', { sample: late }, true, false],
  ["a check ride's landing after a short gap", { sample: late, isCheckRide: true }, false, false],
  [
    'a landing that a hanging page received late',
    { previous: { ...inAir, backend_monotonic_ms: 7 }, sample: { ...late, backend_monotonic_ms: 57 } },
    true,
    true,
  ],
  ['an aircraft that was moved by hand', { previous: { ...inAir, isSlewActive: true } }, false, false],
  ['an aircraft that was far above the ground', { previous: { ...inAir, agl: 900 } }, false, false],
  ['a flight that has not begun', { phase: 'IDLE' }, false, false],
])(
  'a touchdown is recognised by comparing two telemetry samples, and is measured only if they are close together in time: %s',
  (_, changed, touchedDown, isMeasured) => {
    expect(detectTouchdown({ ...landing, ...changed })).toEqual({ touchedDown, isMeasured });
  },
);

const ringOf = (...samples: readonly (readonly [fpm: number, at: number])[]): LandingFpmRing =>
  samples.reduce<LandingFpmRing>((ring, [fpm, at]) => pushLandingFpmSample(ring, fpm, at), []);

test('the vertical speed of a landing is measured just before the touchdown', () => {
  const descent = ringOf([-300, 0], [-250, 20], [-120, 40], [0, 60]);
  expect(landingFpmAtTouchdown(descent, 60)).toBe(-250);
  expect(landingFpmAtTouchdown(ringOf([-250, 0], [-120, 300], [0, 320]), 320)).toBe(-120);
  expect(landingFpmAtTouchdown(ringOf([-250, 0], [-120, 10], [0, 600]), 600)).toBeNull();
  expect(landingFpmAtTouchdown(ringOf([-120, 0], [0, 20]), 20)).toBeNull();
  const long = ringOf(...Array.from({ length: 40 }, (_, i) => [-i, i] as const));
  expect(long).toHaveLength(8);
});

const isCrash = (fpm: number) => Math.abs(fpm) > 1500;
test.each<[string, Parameters<typeof touchdownFpm>[0], number | null]>([
  ['a usual landing', { fromRing: -250, isMeasured: true, previous: -200, current: 0 }, -250],
  ['a flare that had turned into a climb', { fromRing: 30, isMeasured: true, previous: -250, current: 0 }, -250],
  ['too few samples before it', { fromRing: null, isMeasured: true, previous: -250, current: 0 }, -250],
  ['a gap before it', { fromRing: null, isMeasured: false, previous: -250, current: 0 }, null],
  ['one sample that shows a crash', { fromRing: -9000, isMeasured: true, previous: -200, current: 0 }, -200],
  ['two samples that show a crash', { fromRing: -1600, isMeasured: true, previous: -1700, current: 0 }, -1600],
  ['two samples that contradict each other', { fromRing: -1600, isMeasured: true, previous: 1700, current: 0 }, null],
  ['a sample without a speed', { fromRing: -250, isMeasured: true, previous: -200, current: undefined }, null],
])('the vertical speed of a touchdown is calculated from several telemetry samples: %s', (_, speeds, fpm) =>
  expect(touchdownFpm(speeds, isCrash)).toBe(fpm),
);

/** Returns the highest g-force of each landing that was measured to its end. `agl`: feet above the ground. */
const measure = (steps: readonly (readonly [now: number, onGround: boolean, agl: number, gForce: number])[]) => {
  let state = createLandingGPeakCapture();
  let wasOnGround = false;
  const peaks: (number | null)[] = [];
  for (const [now, onGround, agl, gForce] of steps) {
    const touchedDown = onGround && !wasOnGround;
    const step = updateLandingGPeakCapture(state, {
      canArm: true,
      inCaptureRange: agl <= 500,
      agl,
      onGround,
      touchedDown,
      gForce,
      now,
    });
    wasOnGround = onGround;
    state = step.state;
    if (step.finalized) peaks.push(step.peakG);
  }
  return peaks;
};

test.each([
  [
    'later values are ignored',
    [
      [0, false, 10, 1],
      [20, true, 0, 1.4],
      [1000, true, 0, 1.1],
      [2020, true, 0, 1],
      [3000, true, 0, 4],
    ],
    [1.4],
  ],
  [
    'a bounce is measured, too',
    [
      [0, true, 0, 1.3],
      [500, false, 4, 0.8],
      [1500, true, 0, 1.9],
      [2500, true, 0, 1],
      [3500, true, 0, 1],
    ],
    [1.9],
  ],
  [
    'a go-around has no result',
    [
      [0, true, 0, 1.3],
      [500, false, 30, 1.2],
      [3000, false, 300, 1],
      [9000, true, 0, 1],
    ],
    [],
  ],
] as const)('the highest g-force of a landing is measured for two seconds: %s', (_, steps, peaks) =>
  expect(measure(steps)).toEqual(peaks),
);

test.each([
  [412.6, 1.5, true, false, '413 fpm (1.5G)'],
  [120, 1.27, true, true, '+120 fpm (1.27G)'],
  [250, 1, true, false, '250 fpm (1.0G)'],
  [250, 1, false, false, null],
  [0, 1, true, false, null],
  [250, null, true, false, null],
])(
  'once a landing has been measured, its speed and g-force are shown until the next take-off (fpm: %s, g-force: %s, aircraft on the ground: %s, speed measured upwards: %s, text: %s)',
  (fpm, gForce, onGround, isUpward, text) => {
    expect(formatLandingTelemetry(fpm, gForce, onGround, isUpward)).toBe(text);
  },
);
