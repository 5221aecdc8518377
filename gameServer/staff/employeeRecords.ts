/** Creates the records of new employees, and finds the employees who have a contract. */
import { randomUUID } from 'node:crypto';
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import type { EmployeeLicenceRating, MasterEmployee } from '../../rules/records/staff.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import type { Employee } from '../playerGameState.ts';
import { refuseIfMissing } from '../refusals.ts';

/** Returns the record of somebody from the catalogue who has no contract yet. */
export const newEmployee = ({ id, role, grade, init_rating }: MasterEmployee, time: string): Employee => ({
  instance_id: randomUUID(),
  local_id: null,
  employee_type_id: id,
  role,
  contract_status: 'PENDING',
  status: 'UNASSIGNED',
  grade,
  current_level: 1,
  current_xp: 0,
  // The catalogue declares ratings as `string`, but all of them are values of `EmployeeLicenceRating`.
  current_rating: init_rating as EmployeeLicenceRating | null,
  dup_cards: 0,
  enhancement_tier: 0,
  bonus_skill_id: null,
  skill_reroll_count: 0,
  swap_slot_skill_id: null,
  swap_slot_original_skill_id: null,
  location_icao: null,
  assigned_icao: null,
  assigned_aircraft_instance_id: null,
  pilot_slot: null,
  total_flight_hours: 0,
  mission_count: 0,
  loyalty: 80,
  acquired_at: time,
});

/** Returns the HR employee with whom every company begins, at work at the hub. */
export const createFirstHrEmployee = (reference: ReferenceQueries, time: string, hub: string): Employee => ({
  ...newEmployee(refuseIfMissing(reference.employees.getById('HRM005'), 'UNKNOWN_TYPE'), time),
  contract_status: 'CONTRACTED',
  status: 'ASSIGNED',
  location_icao: hub,
  assigned_icao: hub,
});

/** Throws when the employee has no contract. */
export const findEmployee = ({ game }: EndpointContext, instanceId: string): Employee =>
  refuseIfMissing(
    game.employees.find(({ instance_id, contract_status }) => instance_id === instanceId && contract_status === 'CONTRACTED'),
  );
