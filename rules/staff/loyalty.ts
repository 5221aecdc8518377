/** Loyalty, 0 to 100: how it changes with pay, and who strikes for want of it. */
import type { HiredEmployee } from '../records/staff.ts';
import { firstHrSkillValue, type StaffMember } from './hrSkills.ts';

type LoyalMember = StaffMember & Pick<HiredEmployee, 'loyalty'>;

/** After a week. Who has nothing to do grows less loyal, though the company paid. */
export const applyWeeklyLoyalty = <Member extends LoyalMember>(employees: readonly Member[], paid: boolean): Member[] => {
  const idleLoss = Math.ceil(-3 * (1 - firstHrSkillValue(employees, 'H06')));
  const gain = Math.round(2 * (1 + firstHrSkillValue(employees, 'H05')));
  return employees.map((employee) => {
    const change = employee.status === 'UNASSIGNED' ? idleLoss : gain;
    return { ...employee, loyalty: Math.min(100, Math.max(0, employee.loyalty + (paid ? change : 0))) };
  });
};

/** A loss is softened for staff in post. */
export const applyLoyaltyPenalty = <Member extends LoyalMember>(employees: readonly Member[], delta: number): Member[] => {
  const softened = delta < 0 ? Math.ceil(delta * (1 - firstHrSkillValue(employees, 'H01'))) : delta;
  return employees.map((employee) => ({
    ...employee,
    loyalty: Math.max(0, employee.loyalty + (employee.status === 'ASSIGNED' ? softened : delta)),
  }));
};

/** None from a loyalty of 85 on. */
const strikeChance = (loyalty: number, prevention: number): number => (1 - (loyalty / 100 + 0.15)) * (1 - prevention);

type WorkingMember = LoyalMember & Pick<HiredEmployee, 'assigned_icao' | 'assigned_aircraft_id' | 'pilot_slot'>;

/** For a week in which strikes are drawn. The staff after that, and who of them went on strike just now. */
export const checkAndApplyStrikes = <Member extends WorkingMember>(
  employees: readonly Member[],
  { rng }: { readonly rng: () => number },
): { readonly employees: Member[]; readonly struck: Member[] } => {
  const prevention = firstHrSkillValue(employees, 'H02');
  const struck: Member[] = [];
  const after = employees.map((employee) => {
    if (employee.status !== 'ASSIGNED' || rng() >= strikeChance(employee.loyalty, prevention)) return employee;
    const striker: Member = { ...employee, status: 'STRIKE', assigned_icao: null, assigned_aircraft_id: null, pilot_slot: null };
    struck.push(striker);
    return striker;
  });
  return { employees: after, struck };
};
