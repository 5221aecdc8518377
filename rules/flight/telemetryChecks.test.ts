import { expect, test } from 'vitest';
import {
  hasFiniteLiveValidationTelemetry,
  hasValidFlightTelemetryNumbers,
  isMissionTelemetryFresh,
  isValidStartupFlightTelemetry,
  type Telemetry,
} from './telemetryChecks.ts';

const good: Telemetry = { latitude: 37.5, longitude: 127, groundSpeed: 0, simRate: 1, onGround: true, simStateAtReceipt: 1 };

// The backend can send any value, so some of these changes don't fit the type.
test.each<[name: string, change: Record<string, unknown>, passes: string]>([
  ['a complete sample', {}, 'start flight live'],
  ['no simulation rate', { simRate: undefined }, 'live'],
  ['a simulation rate of 0', { simRate: 0 }, ''],
  ['a latitude beyond the pole', { latitude: 90.01 }, ''],
  ['a longitude as text', { longitude: '127' }, ''],
  ['no speed', { groundSpeed: Number.NaN }, ''],
  ['a negative speed', { groundSpeed: -0.1 }, ''],
  ['not known whether it is on the ground', { onGround: undefined }, ''],
  ["received before the simulator's state was known", { simStateAtReceipt: null }, 'flight live'],
  ['received in a menu of the simulator', { simStateAtReceipt: 0 }, 'flight live'],
  ['received outside a session', { simSessionActiveAtReceipt: false }, 'flight live'],
  ['received before the session was known', { simSessionActiveAtReceipt: null }, 'start flight live'],
])('a telemetry sample with a missing or invalid value fails each check that needs this value: %s', (_, change, passes) => {
  const sample: Telemetry = { ...good, ...change };
  const passed = [
    isValidStartupFlightTelemetry(sample) && 'start',
    hasValidFlightTelemetryNumbers(sample) && 'flight',
    hasFiniteLiveValidationTelemetry(sample) && 'live',
  ];
  expect(passed.filter(Boolean).join(' ')).toBe(passes);
});

test.each([
  [5000, true],
  [4999, false],
  [10_001, false],
  [Number.NaN, false],
  [undefined, true],
])(
  'a telemetry sample counts as current for five seconds (now: 10,000 ms, received at %s ms, current: %s)',
  (receivedAt, fresh) => {
    expect(isMissionTelemetryFresh(receivedAt === undefined ? {} : { receivedAt }, 10_000)).toBe(fresh);
  },
);
