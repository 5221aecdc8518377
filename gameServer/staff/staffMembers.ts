/** Adds names and skills from the catalogue to the server's employees, as the shared rules need them. */
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import { createSkillInSlotFinder, listEmployeeSkills } from '../../reference/staffSkills.ts';
import type { ServerEmployeeProgress } from '../../rules/records/server/company.ts';
import type { EmployeeLicenceRating, HiredEmployee } from '../../rules/records/staff.ts';
import { getUnlockedRating } from '../../rules/staff/licenceRatings.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import type { Employee, PlayerGameState } from '../playerGameState.ts';

export type StaffMember = Pick<
  HiredEmployee,
  | 'hired_id'
  | 'server_instance_id'
  | 'employee_id'
  | 'name'
  | 'name_kr'
  | 'name_jp'
  | 'role'
  | 'grade'
  | 'status'
  | 'current_level'
  | 'current_xp'
  | 'current_rating'
  | 'init_rating'
  | 'enhancement_tier'
  | 'pilot_slot'
  | 'total_flight_hours'
  | 'mission_count'
  | 'location_icao'
  | 'assigned_icao'
  | 'skills'
>;

export const toStaffMember = (reference: ReferenceQueries, employee: Employee): StaffMember => {
  const known = reference.employees.getById(employee.employee_type_id);
  const table = reference.employees.getSkillTable(employee.role);
  return {
    ...employee,
    hired_id: 0,
    server_instance_id: employee.instance_id,
    employee_id: employee.employee_type_id,
    name: known?.name ?? '',
    name_kr: known?.name_kr ?? '',
    name_jp: known?.name_jp,
    // The catalogue declares ratings as `string`, but all of them are values of `EmployeeLicenceRating`.
    init_rating: (known?.init_rating ?? null) as EmployeeLicenceRating | null,
    skills: known && table ? listEmployeeSkills(known, table, employee, createSkillInSlotFinder(employee)) : [],
  };
};

/** Returns the employees who have a contract, in the order in which they came. */
export const staffOf = ({ employees }: PlayerGameState, reference: ReferenceQueries): StaffMember[] =>
  employees.filter(({ contract_status }) => contract_status === 'CONTRACTED').map((one) => toStaffMember(reference, one));

/** Takes the employee's work away. The employee stays at the same airport. */
export const unassign = (employee: Employee): void => {
  employee.status = 'UNASSIGNED';
  employee.assigned_icao = null;
  employee.assigned_aircraft_instance_id = null;
  employee.pilot_slot = null;
};

/**
 * Gives pilots the rating that belongs to their level. In old saves and earlier versions the rating didn't rise with the level.
 */
export const raiseLicenceRatingsToPilotLevel = ({ game }: EndpointContext): void => {
  for (const employee of game.employees) {
    const { role, current_rating, current_level } = employee;
    if (role === 'PILOT' && current_rating) employee.current_rating = getUnlockedRating(current_rating, current_level, role);
  }
};

/** Stores what a shared rule has computed for the employee, such as the new level. */
export const storeEmployeeProgress = (employee: Employee, grown: StaffMember): void => {
  employee.current_level = grown.current_level;
  employee.current_xp = grown.current_xp;
  employee.current_rating = grown.current_rating;
  employee.total_flight_hours = grown.total_flight_hours;
  employee.mission_count = grown.mission_count;
};

/** Returns the employee's new values for the client, not the differences. */
export const getEmployeeProgress = ({
  instance_id,
  current_xp,
  current_level,
  current_rating,
  grade,
}: Employee): ServerEmployeeProgress => ({
  instance_id,
  current_xp,
  current_level,
  current_rating,
  grade,
});
