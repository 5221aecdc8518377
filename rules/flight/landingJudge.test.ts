import { expect, test } from 'vitest';
import type { LandingDetection, SettlementPrep } from '../records/missionProgress.ts';
import { initialLandingMemory, judgeLanding } from './landingJudge.ts';
import { DEFAULT_FLIGHT_VALIDATION, positionOfSample } from './resumableFlightValidation.ts';
import { exampleTelemetry } from './testTelemetry.ts';

/** One sample: milliseconds, feet above the ground (0 on the ground), feet per minute, and the g-force. */
type Seen = readonly [at: number, agl: number, verticalSpeed: number, gForce: number];

const contact = (at: number, verticalSpeed: number, gForce: number): readonly Seen[] => [
  [at - 100, 6, verticalSpeed, 1],
  [at - 50, 3, verticalSpeed, 1],
  [at, 0, 0, gForce],
];
const stay = (from: number, to: number, agl: number): readonly Seen[] =>
  Array.from({ length: (to - from) / 100 + 1 }, (_, count) => [from + count * 100, agl, 0, 1]);

const price: SettlementPrep = { requested: false, ready: false, settlement: null, blockedCode: null };

/**
 * Hands the samples to `judgeLanding`. Returns its last result for the landing, and the times at which it reported a crash. The
 * price is requested at the time `pricedAt`.
 */
const land = (
  samples: readonly Seen[],
  pause = { from: Number.POSITIVE_INFINITY, to: 0 },
  pricedAt = Number.POSITIVE_INFINITY,
) => {
  let memory = initialLandingMemory;
  let landing: LandingDetection = { prevOnGround: null, flightStartAt: null, touchdownFpm: 0, touchdownGForce: null };
  const crashes: number[] = [];
  for (const [now, agl, verticalSpeed, gForce] of samples) {
    const received = { receivedAt: now, receivedMonotonicAt: now, simStateAtReceipt: 1, simSessionActiveAtReceipt: true };
    // Now and then the simulator leaves out the aircraft's name.
    const title = now % 1000 === 0 ? '' : exampleTelemetry.title;
    const sample = { ...exampleTelemetry, ...received, title, agl, verticalSpeed, gForce, onGround: agl === 0 };
    const verdict = judgeLanding(memory, sample, {
      isCheckRide: false,
      phase: 'APPROACHING_ARRIVAL',
      validation: { ...DEFAULT_FLIGHT_VALIDATION, lastNormalPosition: positionOfSample(sample) },
      price: { ...price, requested: now >= pricedAt },
      landing,
      shown: { arrivalLandingEligible: false, landedAt: null, landingGrade: 'Normal' },
      canComplete: false,
      aircraft: undefined,
      gradeOf: (fpm) => (Math.abs(fpm) > 1500 ? 'Crash' : 'Good'),
      isPaused: now >= pause.from && now < pause.to,
      now,
      wallNow: now,
    });
    ({ memory, landing } = verdict);
    if (verdict.crash) crashes.push(now);
  }
  const { touchdownFpm: fpm, touchdownGForce: gForce, touchdownValid: counts } = landing;
  return { fpm, gForce, counts, crashes };
};

const landed = { counts: true, crashes: [] };

test('when an aircraft bounces, its hardest contact with the ground counts', () => {
  const bounce = [...contact(1000, -400, 1.6), ...stay(1100, 1500, 5)];
  expect(land([...bounce, ...contact(1700, -100, 1.2), ...stay(1800, 3700, 0)])).toEqual({ ...landed, fpm: 400, gForce: 1.6 });
  expect(land([...bounce, ...contact(1700, -600, 1.9), ...stay(1800, 3700, 0)])).toEqual({ ...landed, fpm: 600, gForce: 1.9 });
});

test('after two seconds in the air, the next contact with the ground is a new landing', () => {
  const flight = [...contact(1000, -400, 1.6), ...stay(1100, 2900, 5), ...contact(3100, -100, 1.2), ...stay(3200, 5100, 0)];
  expect(land(flight)).toEqual({ ...landed, fpm: 100, gForce: 1.2 });
});

test('a landing is measured for two seconds, not counting a pause', () => {
  const flight: Seen[] = [...contact(1000, -200, 1.3), ...stay(1100, 1900, 0), [2000, 0, 0, 1], [32_000, 0, 0, 1.8]];
  const pause = { from: 2000, to: 32_000 };
  expect(land([...flight, ...stay(32_100, 32_900, 0)], pause)).toMatchObject({ gForce: null, counts: false });
  expect(land([...flight, ...stay(32_100, 33_000, 0)], pause)).toEqual({ ...landed, fpm: 200, gForce: 1.8 });
});

test('a touchdown that is too hard counts as a crash at once, or two seconds later if the aircraft seemed to be climbing', () => {
  expect(land([...contact(1000, -1800, 3), ...stay(1100, 1900, 0)]).crashes).toEqual([1000]);
  expect(land([...contact(1000, 1800, 1.4), ...stay(1100, 2900, 0)]).crashes).toEqual([]);
  expect(land([...contact(1000, 1800, 1.4), ...stay(1100, 3000, 0)]).crashes).toEqual([3000]);
});

test('once the price is requested, later landings change nothing, but can still be crashes', () => {
  const flight = [...contact(1000, -200, 1.3), ...stay(1100, 3100, 0), ...stay(3200, 6000, 5)];
  const crash = [...contact(6200, -1800, 3), ...stay(6300, 8300, 0)];
  expect(land([...flight, ...crash], undefined, 3100)).toEqual({ fpm: 200, gForce: 1.3, counts: true, crashes: [6200] });
});
