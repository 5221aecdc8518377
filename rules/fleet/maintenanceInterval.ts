/** Computes how many hours an aircraft can fly until its next maintenance. Mechanics at the hub extend that time. */
import type { OwnedAircraftRow } from '../records/aircraft.ts';
import type { HiredEmployee } from '../records/staff.ts';
import type { SkilledEmployee } from '../staff/skillEffectByLevelAndTier.ts';
import { getCategorySkillId } from './categoryForMissionsAndPilotRatings.ts';
import { getHubMechanicsNotOnStrike, getMechanicSkillProduct } from './hubMechanicsAndSkillFactors.ts';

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

/** Times are in hours, not rounded. */
interface MaintenanceRemaining {
  readonly usedH: number;
  readonly remainingH: number;
  readonly intervalH: number;
  /** The share of the interval that is left, from 0 to 100. */
  readonly pct: number;
  readonly overdue: boolean;
}

/**
 * Computes how soon the aircraft needs maintenance. `lastMaintenance` is the reading of the Hobbs meter at the last maintenance,
 * usually a string such as "102.50".
 */
export const calcMaintenanceRemaining = (
  hobbsHours: number,
  category: string | null | undefined,
  lastMaintenance: string | number | null | undefined,
  intervalFactor = 1,
): MaintenanceRemaining => {
  const base = getMaintenanceIntervalHours(category);
  const intervalH = intervalFactor > 1 ? Math.floor(base * intervalFactor) : base;
  // `parseFloat` also reads "102.50h". Without a number, the aircraft counts as never maintained.
  const last = Number.parseFloat(String(lastMaintenance ?? ''));
  const usedH = Number.isFinite(last) ? Math.max(0, hobbsHours - last) : hobbsHours;
  const remainingH = Math.max(0, intervalH - usedH);
  const overdue = usedH >= intervalH && hobbsHours > 0;
  return { usedH, remainingH, intervalH, pct: overdue ? 0 : (remainingH / intervalH) * 100, overdue };
};

type ParkedAircraft = Pick<OwnedAircraftRow, 'category' | 'parked_icao'>;
type Mechanic = SkilledEmployee & Pick<HiredEmployee, 'status' | 'assigned_icao'>;

/**
 * Returns the factor (1 or more) by which mechanics at the hub extend the maintenance interval. Only their skill for this
 * category's engines counts.
 */
export const maintenanceIntervalFactor = (
  { category, parked_icao }: ParkedAircraft,
  employees: readonly Mechanic[],
  hubIcao: string | null | undefined,
): number => {
  const skillId = getCategorySkillId(category);
  if (!hubIcao || parked_icao !== hubIcao || !skillId) return 1;
  return getMechanicSkillProduct(getHubMechanicsNotOnStrike(employees, hubIcao), skillId, 'extend');
};

export const aircraftMaintenanceStatus = (
  aircraft: ParkedAircraft & Pick<OwnedAircraftRow, 'hobbs_hours' | 'last_maintenance_at'>,
  employees: readonly Mechanic[],
  hubIcao: string | null | undefined,
): MaintenanceRemaining => {
  const factor = maintenanceIntervalFactor(aircraft, employees, hubIcao);
  return calcMaintenanceRemaining(aircraft.hobbs_hours, aircraft.category, aircraft.last_maintenance_at, factor);
};
