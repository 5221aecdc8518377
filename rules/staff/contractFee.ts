/** Computes the one-time fee for the contract of a new employee. */
import type { HiredEmployee } from '../records/staff.ts';
import { getHiredSalary } from './salaries.ts';

/** Dollars: a fifth of a week's salary. */
export const calcContractFee = (employee: Pick<HiredEmployee, 'current_rating' | 'grade'>): number =>
  Math.round(getHiredSalary(employee) / 5);
