/** Sorts aircraft by name, category, next maintenance or end of the lease. */
import type { AircraftCategory, OwnedAircraftRow } from '../records/aircraft.ts';
import { parseServerTimeMs, type ServerMs } from '../times.ts';
import { calcMaintenanceRemaining } from './maintenanceInterval.ts';

export const SORT_MODES = ['name', 'category', 'maint', 'lease'] as const;
export type SortMode = (typeof SORT_MODES)[number];
export type SortDirection = 'asc' | 'desc';

const CATEGORY_SORT_ORDER: Readonly<Record<AircraftCategory, number>> = {
  'Single Piston': 0,
  'Multi Piston': 1,
  Turboprop: 2,
  Jet: 3,
  Airliner: 4,
};

type SortedAircraft = Pick<OwnedAircraftRow, 'name' | 'category' | 'hobbs_hours' | 'last_maintenance_at' | 'lease_due_at'>;

/** Unknown categories, which old saves can contain, come last. */
const categoryPlace = ({ category }: SortedAircraft): number => CATEGORY_SORT_ORDER[category] ?? 99;

const hoursToMaintenance = ({ hobbs_hours, category, last_maintenance_at }: SortedAircraft): number =>
  calcMaintenanceRemaining(hobbs_hours, category, last_maintenance_at).remainingH;

const leaseLeft = ({ lease_due_at }: SortedAircraft, now: ServerMs): number | null => {
  const due = parseServerTimeMs(lease_due_at ?? '');
  return Number.isFinite(due) ? Math.max(0, due - now) : null;
};

/** Compares two aircraft, as `Array.sort` needs it. `now` is in milliseconds. */
export const compareAircraft = (
  a: SortedAircraft,
  b: SortedAircraft,
  mode: SortMode,
  direction: SortDirection,
  now: ServerMs,
): number => {
  const sign = direction === 'asc' ? 1 : -1;
  if (mode === 'name') return sign * a.name.localeCompare(b.name);
  if (mode === 'category') return sign * (categoryPlace(a) - categoryPlace(b));
  if (mode === 'maint') return sign * (hoursToMaintenance(a) - hoursToMaintenance(b));
  const [leftOfA, leftOfB] = [leaseLeft(a, now), leaseLeft(b, now)];
  // An aircraft without a lease comes last in both directions.
  if (leftOfA === null || leftOfB === null) return Number(leftOfA === null) - Number(leftOfB === null);
  return sign * (leftOfA - leftOfB);
};
