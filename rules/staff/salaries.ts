/** Computes the staff's salaries, in dollars a week, and what happens when they aren't paid. */
import type { EmployeeGrade, EmployeeLicenceRating, HiredEmployee } from '../records/staff.ts';
import type { ServerMs } from '../times.ts';

/** Weekly dollars by rating. A mechanic earns as much as a pilot whose rating has the same name. */
export const RATING_BASE: Readonly<Record<EmployeeLicenceRating, number>> = {
  Single: 1000,
  Multi: 1400,
  Jet: 3800,
  Airliner: 6000,
  Heavy: 10_000,
  Piston: 1200,
  Turboprop: 2200,
  국내선: 2150,
  국외선: 2150,
};
const UNKNOWN_RATING_BASE = 1000;
/** The weekly dollars for staff without a rating. */
const HR_BASE = 1800;

const GRADE_BONUS: Readonly<Record<EmployeeGrade, number>> = { C: 0, R: 600, SR: 1400, SSR: 2800 };

const isKnownRating = (rating: string): rating is EmployeeLicenceRating => Object.hasOwn(RATING_BASE, rating);

const ratingBase = (rating: string | null | undefined): number => {
  if (!rating) return HR_BASE;
  return isKnownRating(rating) ? RATING_BASE[rating] : UNKNOWN_RATING_BASE;
};

export const calcSalary = (rating: string | null | undefined, grade: EmployeeGrade): number =>
  ratingBase(rating) + GRADE_BONUS[grade];

/** Returns the weekly salary by contract, whether the employee works or not. */
export const getHiredSalary = ({ current_rating, grade }: Pick<HiredEmployee, 'current_rating' | 'grade'>): number =>
  calcSalary(current_rating, grade);

type Post = Pick<HiredEmployee, 'role' | 'assigned_aircraft_id' | 'assigned_icao'>;

/** Whether the employee is assigned to work: a pilot in an aircraft, anybody else at an airport. */
export const isEmployeeAssigned = ({ role, assigned_aircraft_id, assigned_icao }: Post): boolean =>
  Boolean(role === 'PILOT' ? assigned_aircraft_id : assigned_icao);

/** Returns 1 for an employee who works, and 0 for one who gets no pay. */
export const getPayMultiplier = (employee: Post & Pick<HiredEmployee, 'status'>): 0 | 1 =>
  employee.status !== 'STRIKE' && isEmployeeAssigned(employee) ? 1 : 0;

type PaidEmployee = Post & Pick<HiredEmployee, 'status' | 'current_rating' | 'grade'>;

export const weeklyPay = (employee: PaidEmployee): number => getHiredSalary(employee) * getPayMultiplier(employee);

export const weeklyPayroll = (employees: readonly PaidEmployee[]): number =>
  employees.reduce((sum, employee) => sum + weeklyPay(employee), 0);

const DAY_MS = 86_400_000;

/**
 * Returns how many months of pay are overdue on the UTC day of `now`. The first month is overdue 60 days after the last payment.
 */
export const getOverdueMonths = (lastPaidDate: string | null | undefined, { now }: { readonly now: ServerMs }): number => {
  if (!lastPaidDate) return 0;
  const today = Math.floor(now / DAY_MS) * DAY_MS;
  const days = Math.floor((today - Date.parse(lastPaidDate)) / DAY_MS);
  return days > 31 ? Math.floor(days / 30) - 1 : 0;
};

/** Returns how many points of loyalty an employee loses each month while pay is overdue. */
export const getOverdueLoyaltyPenalty = (overdueMonths: number): number => {
  if (overdueMonths <= 0) return 0;
  return overdueMonths === 1 ? 5 : 10;
};
