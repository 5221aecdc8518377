/** How many people of each kind work on the ground at the hub. */
import type { EmployeeRole } from '../records/staff.ts';
import { hrSlotCount } from '../staff/hrSkills.ts';

/** By office level, from 1 on. */
const MECHANIC_SLOTS: readonly number[] = [1, 2, 2, 8];

/** Pilots sit in aircraft. */
export const hubSeatCount = (role: EmployeeRole, officeLevel: number): number => {
  if (role === 'MECHANIC') return MECHANIC_SLOTS[officeLevel - 1] ?? 1;
  if (role === 'HR') return hrSlotCount(officeLevel);
  return role === 'DISPATCHER' ? 1 : 0;
};
