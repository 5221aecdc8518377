/** Gives employees their work, takes it away, or dismisses them. */
import { hubStaffSeatCount } from '../../rules/company/hubStaffSeats.ts';
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import { cancelFlightsOfEmployee } from '../autonomous/hiredCrewFlights.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import type { Employee, PlayerGameState } from '../playerGameState.ts';
import { conflict, invalidRequest, Refusal, refuseIfMissing } from '../refusals.ts';
import { createFirstHrEmployee, findEmployee } from './employeeRecords.ts';
import { changeSeats, describeStaffMovement, type SeatChange, type SeatFailure, type SeatWish } from './pilotSeats.ts';
import { unassign } from './staffMembers.ts';

const isRefused = (change: SeatChange | readonly SeatFailure[]): change is readonly SeatFailure[] => Array.isArray(change);

/**
 * Gives an employee work on the ground. Only the hub has such work, and only for a few people. The journey to the hub is free.
 */
const workAt = ({ company, employees }: PlayerGameState, employee: Employee, icao: string): void => {
  if (icao !== company.hub?.icao) throw conflict('INVALID_DESTINATION');
  const colleagues = employees.filter((one) => one !== employee && one.role === employee.role && one.assigned_icao === icao);
  if (colleagues.length >= hubStaffSeatCount(employee.role, company.office_level)) throw conflict('NO_SEAT');
  unassign(employee);
  employee.status = 'ASSIGNED';
  employee.assigned_icao = icao;
  employee.location_icao = icao;
};

type Assign = 'POST /v1/employees/assign';

/** Returns the seat that the employee takes or leaves, or null when the wish is about work on the ground. */
const seatWish = (employee: Employee, { aircraft_instance_id, pilot_slot, icao }: ServerRequest<Assign>): SeatWish | null => {
  const { instance_id: pilotId, assigned_aircraft_instance_id: aircraftId, pilot_slot: slot } = employee;
  if (aircraft_instance_id && pilot_slot && !icao) return { aircraftId: aircraft_instance_id, slot: pilot_slot, pilotId };
  if (aircraft_instance_id || pilot_slot) throw invalidRequest('pilot_slot');
  return !icao && aircraftId && slot ? { aircraftId, slot, pilotId: null } : null;
};

const post = (context: EndpointContext, employee: Employee, wish: ServerRequest<Assign>): SeatChange => {
  const seat = seatWish(employee, wish);
  if (seat) {
    const change = changeSeats(context, [seat]);
    if (isRefused(change)) throw conflict(change[0]?.code ?? 'CREW_INVALID');
    return change;
  }
  const from = employee.location_icao;
  if (wish.icao) workAt(context.game, employee, wish.icao);
  else unassign(employee);
  return { employees: [employee], movement: employee.location_icao === from ? null : describeStaffMovement([employee]), cost: 0 };
};

export const assignEmployee = (context: EndpointContext, wish: ServerRequest<Assign>): ServerReplyData<Assign> => {
  const employee = findEmployee(context, wish.instance_id);
  const from_icao = employee.location_icao;
  const { employees, movement, cost } = post(context, employee, wish);
  return {
    employees,
    economy: cost > 0 ? context.game.economy : null,
    relocation: movement && from_icao ? { from_icao, to_icao: movement.destination_icao, cost } : null,
    movement,
  };
};

type AssignBatch = 'POST /v1/employees/assign-batch';

export const assignCrews = (context: EndpointContext, { entries }: ServerRequest<AssignBatch>): ServerReplyData<AssignBatch> => {
  const wishes = entries.flatMap(
    ({ aircraft_instance_id: aircraftId, captain_instance_id, copilot_instance_id }): readonly SeatWish[] => [
      { aircraftId, slot: 'CAPTAIN', pilotId: captain_instance_id },
      { aircraftId, slot: 'COPILOT', pilotId: copilot_instance_id },
    ],
  );
  const change = changeSeats(context, wishes);
  if (isRefused(change)) {
    // The refusal lists all failures, because the dialog marks each aircraft that has one.
    const failures = change.map((failure) => ({ ...failure, detail: null }));
    throw new Refusal(409, 'CONFLICT', JSON.stringify({ code: change[0]?.code, failures }));
  }
  const { employees, movement, cost } = change;
  return { employees, economy: cost > 0 ? context.game.economy : null, movement, relocation_cost: cost };
};

type Dismiss = 'POST /v1/employees/fire';

const isHrEmployee = ({ role, contract_status }: Employee): boolean => role === 'HR' && contract_status === 'CONTRACTED';

/**
 * Dismisses an employee, whose missions end without pay. The last HR employee has to stay, because without HR nobody could be
 * hired.
 */
export const dismissEmployeeFromCompany = (
  context: EndpointContext,
  { instance_id }: ServerRequest<Dismiss>,
): ServerReplyData<Dismiss> => {
  const { game } = context;
  const employee = refuseIfMissing(game.employees.find((one) => one.instance_id === instance_id));
  if (isHrEmployee(employee) && game.employees.filter(isHrEmployee).length === 1) throw conflict('LAST_HR');
  const cancelled_ai_session_ids = cancelFlightsOfEmployee(context, instance_id);
  game.employees = game.employees.filter((one) => one.instance_id !== instance_id);
  return { instance_id, cancelled_ai_session_ids, employees: game.employees };
};

/** Gives a company without HR staff a new HR employee. Earlier versions let players dismiss the last one. */
export const replaceMissingHrEmployee = ({ game, reference, time }: EndpointContext): void => {
  const { company, employees, missingImports } = game;
  if (!company.hub || missingImports.length > 0 || employees.some(isHrEmployee)) return;
  employees.push(createFirstHrEmployee(reference, time, company.hub.icao));
};
