import { expect, test } from 'vitest';
import { parseServerTimeMs } from '../times.ts';
import { compareAircraft, type SortDirection, type SortMode } from './aircraftSorting.ts';

const now = parseServerTimeMs('2026-05-04T12:00:00Z');
const fleet: readonly Parameters<typeof compareAircraft>[0][] = [
  { name: 'Bravo', category: 'Jet', hobbs_hours: 20, last_maintenance_at: '10.00', lease_due_at: '2026-05-07 12:00:00' },
  { name: 'Delta', category: 'Airliner', hobbs_hours: 39, last_maintenance_at: null, lease_due_at: null },
  { name: 'alpha', category: 'Single Piston', hobbs_hours: 2, last_maintenance_at: null, lease_due_at: '2026-05-01T12:00:00Z' },
  { name: 'Charlie', category: 'Turboprop', hobbs_hours: 0, last_maintenance_at: null, lease_due_at: '2026-05-05T12:00:00Z' },
];

test.each<[SortMode, SortDirection, string]>([
  ['name', 'asc', 'alpha Bravo Charlie Delta'],
  ['category', 'desc', 'Delta Bravo Charlie alpha'],
  ['maint', 'asc', 'Delta alpha Bravo Charlie'],
  // An aircraft without a lease comes last in both directions.
  ['lease', 'asc', 'alpha Charlie Bravo Delta'],
  ['lease', 'desc', 'Bravo Charlie alpha Delta'],
])('the list of aircraft can be sorted by %s (direction: %s)', (mode, direction, expected) => {
  const sorted = fleet.toSorted((a, b) => compareAircraft(a, b, mode, direction, now));
  expect(sorted.map(({ name }) => name).join(' ')).toBe(expected);
});
