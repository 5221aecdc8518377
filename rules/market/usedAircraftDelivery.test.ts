import { expect, test } from 'vitest';
import { calcUsedDeliveryCost, calcUsedDeliveryDurationMs } from './usedAircraftDelivery.ts';

const jet = { category: 'Jet', cruise_speed_kts: 400, fuel_burn_lph: 946 } as const;

test.each([
  [800, jet, 2838 + 760],
  [800, { ...jet, fuel_burn_lph: null }, 760],
  [800, { ...jet, category: 'Military' }, 2838 + 200],
  // The flight takes an eighth of an hour: 3.75 dollars for fuel and 12.5 for the pilot, each rounded.
  [25, { category: 'Turboprop', cruise_speed_kts: 200, fuel_burn_lph: 20 }, 4 + 13],
  [0, jet, 0],
  [-5, jet, 0],
] as const)('a delivery flight over %d nautical miles in the aircraft %o costs %d dollars', (distance, aircraft, cost) => {
  expect(calcUsedDeliveryCost(distance, aircraft)).toBe(cost);
});

test.each([
  [800, 400, 720_000],
  [0, 300, 60_000],
  [-50, 300, 60_000],
  [10.5, null, 60_000],
  [1050, null, 3_600_000],
])('delivering a used aircraft over %d nautical miles at %d knots takes %d ms', (distance, speed, ms) => {
  expect(calcUsedDeliveryDurationMs(distance, speed)).toBe(ms);
});
