/** Who sits at the desks of the company's office, and who of them speaks for it. */
import type { HiredEmployee } from '../records/staff.ts';

type Clerk = Pick<HiredEmployee, 'hired_id' | 'server_instance_id'>;

/** A key for each of the two seats, null for one that the player left empty. */
export type HrSeatOrder = readonly (string | null)[];
export type HrSeats<Employee> = readonly [Employee | null, Employee | null];

export const hrSeatKey = ({ server_instance_id, hired_id }: Clerk): string => server_instance_id || `local:${hired_id}`;

/** Everybody where the player put him; the others fill what is free. */
export const resolveHrSeats = <Employee extends Clerk>(staff: readonly Employee[], order: HrSeatOrder): HrSeats<Employee> => {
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

/** At the hub, or else anywhere. */
export const selectHubOperatingHr = <Employee extends Pick<HiredEmployee, 'role' | 'assigned_icao'>>(
  employees: readonly Employee[],
  hubIcao: string | null,
): Employee | null => {
  const clerks = employees.filter(({ role }) => role === 'HR');
  return clerks.find(({ assigned_icao }) => assigned_icao === hubIcao) ?? clerks[0] ?? null;
};

/** Somebody at one of the hubs has to read the applications. */
export const hasRecruiter = (
  employees: readonly Pick<HiredEmployee, 'role' | 'status' | 'assigned_icao'>[],
  hubIcaos: readonly string[],
): boolean =>
  employees.some(
    ({ role, status, assigned_icao }) =>
      role === 'HR' && status === 'ASSIGNED' && assigned_icao !== null && hubIcaos.includes(assigned_icao),
  );
