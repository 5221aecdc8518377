/** What the contract of a newly drawn employee costs, once. */
import type { HiredEmployee } from '../records/staff.ts';
import { getHiredSalary } from './pay.ts';

/** Dollars: a fifth of a week's salary. */
export const calcContractFee = (employee: Pick<HiredEmployee, 'current_rating' | 'grade'>): number =>
  Math.round(getHiredSalary(employee) / 5);
