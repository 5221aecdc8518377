/** How long an aircraft flies between two maintenances, and how far the mechanics at the hub stretch that. */
import type { OwnedAircraftRow } from '../records/aircraft.ts';
import type { HiredEmployee } from '../records/staff.ts';
import type { SkilledEmployee } from '../staff/skillValue.ts';
import { getCategorySkillId } from './categories.ts';
import { getMechanicSkillProduct, getMechanicsInPost } from './mechanics.ts';

/** Hours. */
export const getMaintenanceIntervalHours = (category: string | null | undefined): number => {
  switch (category) {
    case 'Multi Piston':
      return 15;
    case 'Turboprop':
      return 20;
    case 'Jet':
      return 25;
    case 'Airliner':
      return 40;
    default:
      return 12;
  }
};

/** Hours, not rounded. */
interface MaintenanceRemaining {
  readonly usedH: number;
  readonly remainingH: number;
  readonly intervalH: number;
  /** Share of the interval that is left, 0 to 100. */
  readonly pct: number;
  readonly overdue: boolean;
}

/** `lastMaintenance` is a reading of the Hobbs meter, mostly a text such as "102.50". */
export const calcMaintenanceRemaining = (
  hobbsHours: number,
  category: string | null | undefined,
  lastMaintenance: string | number | null | undefined,
  intervalFactor = 1,
): MaintenanceRemaining => {
  const base = getMaintenanceIntervalHours(category);
  const intervalH = intervalFactor > 1 ? Math.floor(base * intervalFactor) : base;
  // Reads "102.50h" up to the h; what holds no number counts as never maintained.
  const last = Number.parseFloat(String(lastMaintenance ?? ''));
  const usedH = Number.isFinite(last) ? Math.max(0, hobbsHours - last) : hobbsHours;
  const remainingH = Math.max(0, intervalH - usedH);
  const overdue = usedH >= intervalH && hobbsHours > 0;
  return { usedH, remainingH, intervalH, pct: overdue ? 0 : (remainingH / intervalH) * 100, overdue };
};

type ParkedAircraft = Pick<OwnedAircraftRow, 'category' | 'parked_icao'>;
type Mechanic = SkilledEmployee & Pick<HiredEmployee, 'status' | 'assigned_icao'>;

/** 1 or more. Every mechanic in post at the hub who knows the engines multiplies in. */
export const maintenanceIntervalFactor = (
  { category, parked_icao }: ParkedAircraft,
  employees: readonly Mechanic[],
  hubIcao: string | null | undefined,
): number => {
  const skillId = getCategorySkillId(category);
  if (!hubIcao || parked_icao !== hubIcao || !skillId) return 1;
  return getMechanicSkillProduct(getMechanicsInPost(employees, hubIcao), skillId, 'extend');
};

export const aircraftMaintenanceStatus = (
  aircraft: ParkedAircraft & Pick<OwnedAircraftRow, 'hobbs_hours' | 'last_maintenance_at'>,
  employees: readonly Mechanic[],
  hubIcao: string | null | undefined,
): MaintenanceRemaining => {
  const factor = maintenanceIntervalFactor(aircraft, employees, hubIcao);
  return calcMaintenanceRemaining(aircraft.hobbs_hours, aircraft.category, aircraft.last_maintenance_at, factor);
};
