import { getAssignedHrSkillValue, type StaffMember } from '../staff/assignedHrStaff.ts';
import { getOfficeAircraftCapacity } from './officeLevels.ts';

/** Returns how many aircraft the company can have: as many as its office holds, and more with the HR staff's skill H09. */
export const fleetCapacity = (officeLevel: number, employees: readonly StaffMember[]): number =>
  getOfficeAircraftCapacity(officeLevel) + getAssignedHrSkillValue(employees, 'H09');
