/** Salaries, in dollars a week, and what comes of not paying them. */
import type { EmployeeGrade, EmployeeRating, HiredEmployee } from '../records/staff.ts';
import type { ServerMs } from '../times.ts';

/** A mechanic earns as much as a pilot of the same rating word. */
export const RATING_BASE: Readonly<Record<EmployeeRating, number>> = {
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
/** For staff without a rating. */
const HR_BASE = 1800;

const GRADE_BONUS: Readonly<Record<EmployeeGrade, number>> = { C: 0, R: 600, SR: 1400, SSR: 2800 };

const isKnownRating = (rating: string): rating is EmployeeRating => Object.hasOwn(RATING_BASE, rating);

const ratingBase = (rating: string | null | undefined): number => {
  if (!rating) return HR_BASE;
  return isKnownRating(rating) ? RATING_BASE[rating] : UNKNOWN_RATING_BASE;
};

export const calcSalary = (rating: string | null | undefined, grade: EmployeeGrade): number =>
  ratingBase(rating) + GRADE_BONUS[grade];

/** By contract, whether he works or not. */
export const getHiredSalary = ({ current_rating, grade }: Pick<HiredEmployee, 'current_rating' | 'grade'>): number =>
  calcSalary(current_rating, grade);

type Post = Pick<HiredEmployee, 'role' | 'assigned_aircraft_id' | 'assigned_icao'>;

/** A pilot works in an aircraft: an airport alone gives him nothing to do. */
export const isEmployeeAssigned = ({ role, assigned_aircraft_id, assigned_icao }: Post): boolean =>
  Boolean(role === 'PILOT' ? assigned_aircraft_id : assigned_icao);

/** Only who works is paid. */
export const getPayMultiplier = (employee: Post & Pick<HiredEmployee, 'status'>): 0 | 1 =>
  employee.status !== 'STRIKE' && isEmployeeAssigned(employee) ? 1 : 0;

type PaidEmployee = Post & Pick<HiredEmployee, 'status' | 'current_rating' | 'grade'>;

export const weeklyPay = (employee: PaidEmployee): number => getHiredSalary(employee) * getPayMultiplier(employee);

export const weeklyPayroll = (employees: readonly PaidEmployee[]): number =>
  employees.reduce((sum, employee) => sum + weeklyPay(employee), 0);

const DAY_MS = 86_400_000;

/** Months without pay by the UTC day of `now`. The first counts when 60 days are full. */
export const getOverdueMonths = (lastPaidDate: string | null | undefined, { now }: { readonly now: ServerMs }): number => {
  if (!lastPaidDate) return 0;
  const today = Math.floor(now / DAY_MS) * DAY_MS;
  const days = Math.floor((today - Date.parse(lastPaidDate)) / DAY_MS);
  return days > 31 ? Math.floor(days / 30) - 1 : 0;
};

/** Loyalty lost for each month without pay. */
export const getOverdueLoyaltyPenalty = (overdueMonths: number): number => {
  if (overdueMonths <= 0) return 0;
  return overdueMonths === 1 ? 5 : 10;
};
