/*
 * Checks the maintenance interval from the plain calculation up to the mechanics' influence. The
 * first tables feed meter readings and factors straight into `calcMaintenanceRemaining`. The last
 * test goes through `maintenanceIntervalFactor` and `aircraftMaintenanceStatus`, which find that
 * factor from the staff, the hub and the place where the aircraft is parked.
 */
import { expect, test } from 'vitest';
import { aircraftMaintenanceStatus, calcMaintenanceRemaining, maintenanceIntervalFactor } from './maintenanceInterval.ts';

test.each([
  ['part of the interval is used', 112.5, '100.00', { usedH: 12.5, remainingH: 7.5, intervalH: 20, pct: 37.5, overdue: false }],
  ['maintenance is just due', 120, '100.00', { usedH: 20, remainingH: 0, intervalH: 20, pct: 0, overdue: true }],
  [
    'the last meter reading is stored as a number',
    110,
    100,
    { usedH: 10, remainingH: 10, intervalH: 20, pct: 50, overdue: false },
  ],
  [
    'the last meter reading ends with a unit',
    112.5,
    ' 102.50h',
    { usedH: 10, remainingH: 10, intervalH: 20, pct: 50, overdue: false },
  ],
  ['it was never maintained', 5, null, { usedH: 5, remainingH: 15, intervalH: 20, pct: 75, overdue: false }],
  ['the last meter reading is no number', 5, 'never', { usedH: 5, remainingH: 15, intervalH: 20, pct: 75, overdue: false }],
  [
    'the last meter reading is higher than the present one',
    5,
    '9',
    { usedH: 0, remainingH: 20, intervalH: 20, pct: 100, overdue: false },
  ],
])("a turboprop's next maintenance is due 20 flight hours after the last one: %s", (_case, hobbs, last, status) => {
  expect(calcMaintenanceRemaining(hobbs, 'Turboprop', last)).toEqual(status);
});

test('an aircraft that never flew is not overdue for maintenance', () => {
  // The reading of -30 makes 30 used hours, more than a jet's 25, so only the check for
  // `hobbsHours > 0` keeps this from being overdue.
  expect(calcMaintenanceRemaining(0, 'Jet', '-30').overdue).toBe(false);
});

// Extended intervals are rounded down: 12 × 1.05 = 12.6 gives 12, and 25 × 1.155 = 28.875 gives
// 28. A factor below 1 never shortens the interval, and an unknown category gets 12 hours.
test.each([
  ['Single Piston', 1.05, 12],
  ['Single Piston', 1.1, 13],
  ['Jet', 1.155, 28],
  ['Airliner', 0.5, 40],
  ['', 1, 12],
])(
  "mechanics can extend the maintenance interval (category: %s, mechanics' factor: %f, interval: %i hours)",
  (category, factor, hours) => {
    expect(calcMaintenanceRemaining(1, category, null, factor).intervalH).toBe(hours);
  },
);

const mechanic = {
  role: 'MECHANIC',
  status: 'ASSIGNED',
  assigned_icao: 'EDDF',
  grade: 'SSR',
  current_level: 1,
  skills: [{ slot: 1, skill_id: 'M10', name: '', description: '', value: 0, val_cap: 0.3 }],
} as const;
/**
 * With 26 hours flown and no maintenance yet, this jet is past the plain interval of 25 hours, so
 * `overdue` shows whether an extension was applied.
 */
const jet = { category: 'Jet', parked_icao: 'EDDF', hobbs_hours: 26, last_maintenance_at: null } as const;

test('each mechanic at the hub who specialises in jets extends the maintenance interval of the jets parked there', () => {
  const staff = [mechanic, mechanic, { ...mechanic, status: 'STRIKE' }, { ...mechanic, assigned_icao: 'EGLL' }] as const;
  // Only the two mechanics at work in EDDF count, with 1.1 each: 1.1 × 1.1 = 1.21. The one on
  // strike and the one at EGLL add nothing.
  expect(maintenanceIntervalFactor(jet, staff, 'EDDF')).toBeCloseTo(1.21, 12);
  // 25 × 1.21 = 30.25 is rounded down to 30, which is above the 26 hours used.
  expect(aircraftMaintenanceStatus(jet, staff, 'EDDF')).toMatchObject({ intervalH: 30, overdue: false });

  // A skill whose `val_cap` is null has no effect.
  expect(maintenanceIntervalFactor(jet, [{ ...mechanic, skills: [{ ...mechanic.skills[0], val_cap: null }] }], 'EDDF')).toBe(1);
  expect(maintenanceIntervalFactor({ ...jet, category: 'Turboprop' }, staff, 'EDDF')).toBe(1);
  expect(maintenanceIntervalFactor({ ...jet, parked_icao: 'EGLL' }, staff, 'EDDF')).toBe(1);
  // Without a hub the factor is 1 even though `parked_icao` is null too, so the interval stays at
  // 25 hours.
  expect(aircraftMaintenanceStatus({ ...jet, parked_icao: null }, staff, null).overdue).toBe(true);
});
