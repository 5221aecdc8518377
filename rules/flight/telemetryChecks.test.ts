import { expect, test } from 'vitest';
import {
  hasFiniteLiveValidationTelemetry,
  hasValidFlightTelemetryNumbers,
  isMissionTelemetryFresh,
  isValidStartupFlightTelemetry,
  type Telemetry,
} from './telemetryChecks.ts';

const good: Telemetry = { latitude: 37.5, longitude: 127, groundSpeed: 0, simRate: 1, onGround: true };

// The backend may send anything, whatever the type says.
test.each<[name: string, change: Record<string, unknown>, passes: string]>([
  ['a sound sample', {}, 'start flight live'],
  ['no rate', { simRate: undefined }, 'live'],
  ['a rate of 0', { simRate: 0 }, ''],
  ['a latitude beyond the pole', { latitude: 90.01 }, ''],
  ['a longitude as text', { longitude: '127' }, ''],
  ['no speed', { groundSpeed: Number.NaN }, ''],
  ['a negative speed', { groundSpeed: -0.1 }, ''],
  ['no word on the ground', { onGround: undefined }, ''],
  ['a receipt before the state was known', { simStateAtReceipt: null }, 'flight live'],
  ['a receipt in a menu', { simStateAtReceipt: 0 }, 'flight live'],
  ['a receipt outside a session', { simSessionActiveAtReceipt: false }, 'flight live'],
  ['a receipt before the session was known', { simSessionActiveAtReceipt: null }, 'start flight live'],
])('%s', (_, change, passes) => {
  const sample: Telemetry = { ...good, ...change };
  const passed = [
    isValidStartupFlightTelemetry(sample, 1) && 'start',
    hasValidFlightTelemetryNumbers(sample) && 'flight',
    hasFiniteLiveValidationTelemetry(sample) && 'live',
  ];
  expect(passed.filter(Boolean).join(' ')).toBe(passes);
});

test('without a state of its own a sample starts a flight only while one runs', () => {
  expect(isValidStartupFlightTelemetry(good, 0)).toBe(false);
  expect(isValidStartupFlightTelemetry(good, null)).toBe(false);
  expect(isValidStartupFlightTelemetry(good, 1, false)).toBe(false);
});

test.each([
  [5000, true],
  [4999, false],
  [10_001, false],
  [Number.NaN, false],
  [undefined, true],
])('at 10,000 ms a sample of %s ms is fresh: %s', (receivedAt, fresh) => {
  expect(isMissionTelemetryFresh(receivedAt === undefined ? {} : { receivedAt }, 10_000)).toBe(fresh);
});
