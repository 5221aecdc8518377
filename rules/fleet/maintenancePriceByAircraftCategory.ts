/** Computes the price and duration of maintenance, and how much sooner it is due again after a hard landing. */

import type { AircraftCategory, OwnedAircraftRow } from '../records/aircraft.ts';
import type { LandingGrade } from '../records/mission.ts';
import type { EmployeeGrade } from '../records/staff.ts';
import { floorDollars } from '../roundAndFormatDollars.ts';
import type { SkilledEmployee } from '../staff/skillEffectByLevelAndTier.ts';
import { getCategorySkillId } from './categoryForMissionsAndPilotRatings.ts';
import { getMechanicSkillProduct } from './hubMechanicsAndSkillFactors.ts';

/** Minutes and dollars before the mechanics' savings. `cost` is for aircraft without a `maintenance_cost` of their own. */
const MAINTENANCE_BASE: Readonly<Record<AircraftCategory, Readonly<{ timeMin: number; cost: number }>>> = {
  'Single Piston': { timeMin: 10, cost: 900 },
  'Multi Piston': { timeMin: 10, cost: 1_750 },
  Turboprop: { timeMin: 30, cost: 5_000 },
  Jet: { timeMin: 45, cost: 8_000 },
  Airliner: { timeMin: 60, cost: 35_000 },
};

const isAircraftCategory = (category: string): category is AircraftCategory => Object.hasOwn(MAINTENANCE_BASE, category);

export const getMaintenanceKey = (category: string): AircraftCategory =>
  isAircraftCategory(category) ? category : 'Single Piston';

/** The share of the cost that each mechanic at the hub saves. */
const MAINT_DISCOUNT: Readonly<Record<EmployeeGrade, number>> = { C: 0.1, R: 0.15, SR: 0.25, SSR: 0.35 };

/**
 * Returns the price and the duration of maintenance. `mechanics` holds the hub's mechanics if the aircraft is parked at the hub,
 * and is empty otherwise. `coupons` holds the fractions that coupons save.
 */
export const quoteMaintenance = (
  aircraft: Pick<OwnedAircraftRow, 'category' | 'maintenance_cost'>,
  mechanics: readonly SkilledEmployee[],
  coupons: Readonly<{ cost?: number; time?: number }> = {},
) => {
  const base = MAINTENANCE_BASE[getMaintenanceKey(aircraft.category)];
  const specialist = getCategorySkillId(aircraft.category);
  const specialistFactor = specialist ? getMechanicSkillProduct(mechanics, specialist) : 1;

  // Without `Math.max`, three mechanics of the highest grade would make the price negative.
  const gradeFactor = Math.max(0, 1 - mechanics.reduce((sum, { grade }) => sum + MAINT_DISCOUNT[grade], 0));
  const baseCost = floorDollars(
    (aircraft.maintenance_cost ?? base.cost) * gradeFactor * getMechanicSkillProduct(mechanics, 'M01') * specialistFactor,
  );
  const baseMinutes = base.timeMin * specialistFactor;

  return {
    baseCost,
    cost: floorDollars(baseCost * (1 - (coupons.cost ?? 0))),
    minutes: Math.round(baseMinutes * (1 - (coupons.time ?? 0)) * getMechanicSkillProduct(mechanics, 'M0P')),
  };
};

/** The share of the maintenance interval that a landing of this grade uses up. Null means all of it. */
const MAINTENANCE_LANDING_PENALTY: Readonly<Partial<Record<LandingGrade, number | null>>> = {
  Severe: 0.1,
  Structural: null,
  Crash: null,
};

/**
 * Returns how many hours of the maintenance interval are used up after a landing. A hard landing adds hours, up to the end of the
 * interval.
 */
export const addHardLandingToUsedHours = (usedHours: number, intervalHours: number, grade: LandingGrade): number => {
  const penalty = MAINTENANCE_LANDING_PENALTY[grade];
  if (penalty === undefined) return usedHours;
  const used = penalty === null ? intervalHours : Math.min(intervalHours, usedHours + intervalHours * penalty);
  return Math.max(usedHours, used);
};
