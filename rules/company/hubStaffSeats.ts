/** How many employees of each role can work at the hub. */
import type { EmployeeRole } from '../records/staff.ts';
import { hrSlotCount } from '../staff/assignedHrStaff.ts';

/** How many mechanics can work at the hub, for office levels 1 to 4. */
const MECHANIC_SLOTS: readonly number[] = [1, 2, 2, 8];

const seatsOf: Readonly<Record<EmployeeRole, (officeLevel: number) => number>> = {
  // Pilots have no seats at the hub, because they sit in aircraft.
  PILOT: () => 0,
  DISPATCHER: () => 1,
  MECHANIC: (officeLevel) => MECHANIC_SLOTS[officeLevel - 1] ?? 1,
  HR: hrSlotCount,
};

export const hubStaffSeatCount = (role: EmployeeRole, officeLevel: number): number => seatsOf[role](officeLevel);
