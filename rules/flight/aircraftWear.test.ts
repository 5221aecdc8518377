import { expect, test } from 'vitest';
import { wearAfterFlight } from './aircraftWear.ts';

const turboprop = { category: 'Turboprop', hobbs_hours: 100, last_maintenance_at: '95.00', remaining_life_hours: 80 } as const;
const twoHours = { distanceNm: 300, cruiseSpeedKts: 150, p08: 0 };

test("a crew with the skill P08 causes less wear, but the aircraft's Hobbs meter still counts the full flight time", () => {
  const wear = wearAfterFlight(turboprop, { ...twoHours, p08: 0.1 });
  expect(wear.hobbs_hours).toBeCloseTo(100 + 145 / 60);
  expect(wear.remaining_life_hours).toBe(78.2);
});

test.each([
  ['maintained in time', 2, { last_maintenance_at: '95.00' }, 78],
  ['overdue for maintenance before the flight', 2, { last_maintenance_at: '80.00' }, 77.22],
  ['due for maintenance two hours before the landing', 12, { last_maintenance_at: '90.00' }, 67.92],
  ['never maintained, but still young', 2, { hobbs_hours: 19, last_maintenance_at: null }, 78],
  ['whose remaining life is unknown', 2, { remaining_life_hours: null }, null],
  ['at the end of its life', 2, { remaining_life_hours: 2 }, 0],
])(
  "each flight reduces an aircraft's remaining life, and more so if maintenance is overdue: an aircraft %s (flight of %i hours)",
  (_, hours, change, life) => {
    const wear = wearAfterFlight({ ...turboprop, ...change }, { ...twoHours, distanceNm: hours * 150 });
    expect(wear.remaining_life_hours).toBe(life);
    expect(wear.lifeDepleted).toBe(life === 0);
  },
);
