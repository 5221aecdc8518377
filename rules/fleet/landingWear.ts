/** What a rough landing costs the aircraft: its next maintenance comes earlier, or is due at once. */
import type { OwnedAircraftRow } from '../records/aircraft.ts';
import type { LandingGrade } from '../records/mission.ts';
import { calcMaintenanceRemaining } from '../staff/maintenanceInterval.ts';
import { MAINTENANCE_LANDING_PENALTY } from './maintenancePrice.ts';

type WornAircraft = Pick<OwnedAircraftRow, 'hobbs_hours' | 'category' | 'last_maintenance_at'>;

/** The new `last_maintenance_at`; null when the landing changes nothing. */
export const lastMaintenanceAfterLanding = (aircraft: WornAircraft, grade: LandingGrade): string | null => {
  const share = MAINTENANCE_LANDING_PENALTY[grade];
  if (share === undefined) return null;
  const { hobbs_hours, category, last_maintenance_at } = aircraft;
  const { usedH, intervalH } = calcMaintenanceRemaining(hobbs_hours, category, last_maintenance_at);
  // An overdue aircraft must not gain by a bad landing.
  const worn = Math.max(usedH, share === null ? intervalH : Math.min(intervalH, usedH + intervalH * share));
  return worn === usedH ? null : String(hobbs_hours - worn);
};
