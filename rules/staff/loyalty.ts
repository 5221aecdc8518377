/** Computes how the staff's loyalty, 0 to 100, changes with their pay, and who goes on strike. */
import type { HiredEmployee } from '../records/staff.ts';
import { type StaffMember, skillValueOfFirstHrEmployee } from './assignedHrStaff.ts';

type LoyalMember = StaffMember & Pick<HiredEmployee, 'loyalty'>;

/**
 * Returns the staff with their loyalty after a week. In a paid week, employees without a task lose loyalty, and all others gain
 * some.
 */
export const applyWeeklyLoyalty = <Member extends LoyalMember>(employees: readonly Member[], paid: boolean): Member[] => {
  const idleLoss = Math.ceil(-3 * (1 - skillValueOfFirstHrEmployee(employees, 'H06')));
  const gain = Math.round(2 * (1 + skillValueOfFirstHrEmployee(employees, 'H05')));
  return employees.map((employee) => {
    const change = employee.status === 'UNASSIGNED' ? idleLoss : gain;
    return { ...employee, loyalty: Math.min(100, Math.max(0, employee.loyalty + (paid ? change : 0))) };
  });
};

/** Adds `delta` to everybody's loyalty. The HR skill H01 softens a loss for assigned employees. */
export const applyLoyaltyPenalty = <Member extends LoyalMember>(employees: readonly Member[], delta: number): Member[] => {
  const softened = delta < 0 ? Math.ceil(delta * (1 - skillValueOfFirstHrEmployee(employees, 'H01'))) : delta;
  return employees.map((employee) => ({
    ...employee,
    loyalty: Math.max(0, employee.loyalty + (employee.status === 'ASSIGNED' ? softened : delta)),
  }));
};

/** From a loyalty of 85 on, nobody strikes. */
const strikeChance = (loyalty: number, prevention: number): number => (1 - (loyalty / 100 + 0.15)) * (1 - prevention);

type WorkingMember = LoyalMember & Pick<HiredEmployee, 'assigned_icao' | 'assigned_aircraft_id' | 'pilot_slot'>;

/**
 * Decides at random who goes on strike this week. Returns all employees, and in `struck` only those who have just gone on strike.
 */
export const checkAndApplyStrikes = <Member extends WorkingMember>(
  employees: readonly Member[],
  { rng }: { readonly rng: () => number },
): { readonly employees: Member[]; readonly struck: Member[] } => {
  const prevention = skillValueOfFirstHrEmployee(employees, 'H02');
  const struck: Member[] = [];
  const after = employees.map((employee) => {
    if (employee.status !== 'ASSIGNED' || rng() >= strikeChance(employee.loyalty, prevention)) return employee;
    const striker: Member = { ...employee, status: 'STRIKE', assigned_icao: null, assigned_aircraft_id: null, pilot_slot: null };
    struck.push(striker);
    return striker;
  });
  return { employees: after, struck };
};
