/** How many people of each kind work on the ground at the hub. */
import type { EmployeeRole } from '../records/staff.ts';
import { hrSlotCount } from '../staff/hrSkills.ts';

/** By office level, from 1 on. */
const MECHANIC_SLOTS: readonly number[] = [1, 2, 2, 8];

const seatsOf: Readonly<Record<EmployeeRole, (officeLevel: number) => number>> = {
  // They sit in aircraft.
  PILOT: () => 0,
  DISPATCHER: () => 1,
  MECHANIC: (officeLevel) => MECHANIC_SLOTS[officeLevel - 1] ?? 1,
  HR: hrSlotCount,
};

export const hubSeatCount = (role: EmployeeRole, officeLevel: number): number => seatsOf[role](officeLevel);
