/**
 * Decides which HR employees sit in the company's office, which of them looks after the staff at the hub, and whether the company
 * can recruit.
 */
import type { HiredEmployee } from '../records/staff.ts';

type Clerk = Pick<HiredEmployee, 'hired_id' | 'server_instance_id'>;

/** For each of the two seats, the `hrSeatKey` of its employee, or null when the player has left the seat empty. */
export type HrSeatsChosenByPlayer = readonly (string | null)[];
export type HrSeats<Employee> = readonly [Employee | null, Employee | null];

export const hrSeatKey = ({ server_instance_id, hired_id }: Clerk): string => server_instance_id || `local:${hired_id}`;

/** Gives each HR employee the seat that the player has chosen. Those without a chosen seat get the seats that are left. */
export const resolveHrSeats = <Employee extends Clerk>(
  staff: readonly Employee[],
  order: HrSeatsChosenByPlayer,
): HrSeats<Employee> => {
  const seats: [Employee | null, Employee | null] = [null, null];
  for (const seat of [0, 1] as const) {
    seats[seat] = staff.find((employee) => hrSeatKey(employee) === order[seat] && !seats.includes(employee)) ?? null;
  }
  for (const employee of staff) {
    const free = seats.indexOf(null);
    if (free >= 0 && !seats.includes(employee)) seats[free] = employee;
  }
  return seats;
};

/** Returns an HR employee who works at the hub. If nobody does, returns any other HR employee. */
export const selectHubOperatingHr = <Employee extends Pick<HiredEmployee, 'role' | 'assigned_icao'>>(
  employees: readonly Employee[],
  hubIcao: string | null,
): Employee | null => {
  const clerks = employees.filter(({ role }) => role === 'HR');
  return clerks.find(({ assigned_icao }) => assigned_icao === hubIcao) ?? clerks[0] ?? null;
};

/** Whether the company can recruit. For this, it needs an HR employee at one of its hubs. */
export const hasRecruiter = (
  employees: readonly Pick<HiredEmployee, 'role' | 'status' | 'assigned_icao'>[],
  hubIcaos: readonly string[],
): boolean =>
  employees.some(
    ({ role, status, assigned_icao }) =>
      role === 'HR' && status === 'ASSIGNED' && assigned_icao !== null && hubIcaos.includes(assigned_icao),
  );
