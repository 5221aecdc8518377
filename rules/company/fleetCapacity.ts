import { getAssignedHrSkillValue, type StaffMember } from '../staff/hrSkills.ts';
import { officeCapacity } from './officeLevels.ts';

/** How many aircraft a company can have: those that its office holds, and those for which its HR staff finds a place. */
export const fleetCapacity = (officeLevel: number, employees: readonly StaffMember[]): number =>
  officeCapacity(officeLevel) + getAssignedHrSkillValue(employees, 'H09');
