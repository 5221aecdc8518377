import { expect, test } from 'vitest';
import { calcFerryDurationMs, calculateAircraftTravelCost, calculateRelocationCost, canStartManualFerry } from './ferry.ts';

test.each([
  [0, 150, 60_000],
  [300, 150, 360_000],
  [105 * 20, 0, 3_600_000],
])('a ferry flight over %i nautical miles at %i knots takes %i ms', (distance, speed, duration) => {
  expect(calcFerryDurationMs(distance, speed)).toBe(duration);
});

test('a player who travels alone pays half a dollar for each nautical mile, and a player who takes an aircraft along pays for its fuel', () => {
  expect(calculateRelocationCost(3)).toBe(2);
  expect(calculateAircraftTravelCost(100, 'Single Piston')).toBe(50);
  expect(calculateAircraftTravelCost(100, 'Airliner')).toBe(1170);
  expect(calculateAircraftTravelCost(100, 'Military')).toBe(50);
});

test("an aircraft can't be ferried while it is busy or overdue for maintenance", () => {
  const free = {
    ai_status: 'AWAITING_APPROVAL',
    status: '대기중',
    hub_move_reserved: 0,
    hub_move_eta: null,
    transit_to_icao: null,
  } as const;
  expect(canStartManualFerry(free, false, false)).toBe(true);

  expect(canStartManualFerry(undefined, false, false)).toBe(false);
  expect(canStartManualFerry(free, true, false)).toBe(false);
  expect(canStartManualFerry(free, false, true)).toBe(false);
  const obstacles = [
    { ai_status: 'IDLE' },
    { hub_move_reserved: 1 },
    { hub_move_eta: '2026-05-01T10:00:00Z' },
    { transit_to_icao: 'RKSI' },
    { status: 'DELIVERY' },
    { status: '정비중' },
  ] as const;
  for (const obstacle of obstacles) expect(canStartManualFerry({ ...free, ...obstacle }, false, false)).toBe(false);
});
