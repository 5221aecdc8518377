/** Sorts the list of employees as the player has chosen. */
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { ratingLadder } from '../../rules/staff/licenceRatings.ts';
import { GRADE_ORDER, isEmployeePromotable } from '../../rules/staff/promotion.ts';
import { isEmployeeAssigned } from '../../rules/staff/salaries.ts';
import { getIntlLocale } from '../texts/language.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';

export const SORT_KEYS = ['name', 'grade', 'level', 'tier', 'rating', 'promotable', 'assigned'] as const;
export type SortKey = (typeof SORT_KEYS)[number];
type SortDir = 'asc' | 'desc';

/** Returns the direction that a list has at first: names from A to Z, everything else from the highest to the lowest. */
export const defaultDirection = (key: SortKey): SortDir => (key === 'name' ? 'asc' : 'desc');

const ratingStep = ({ role, current_rating }: HiredEmployee): number => ratingLadder(role).indexOf(current_rating);

const measure = (employee: HiredEmployee, key: Exclude<SortKey, 'name'>, manuals: number): number => {
  switch (key) {
    case 'grade':
      return GRADE_ORDER.indexOf(employee.grade);
    case 'level':
      return employee.current_level;
    case 'tier':
      return employee.enhancement_tier;
    case 'rating':
      return ratingStep(employee);
    case 'promotable':
      return Number(isEmployeePromotable(employee, manuals));
    case 'assigned':
      return Number(isEmployeeAssigned(employee));
  }
};

interface Order {
  readonly sortBy: SortKey;
  readonly sortDir: SortDir;
  /** How many training manuals the company has. With enough of them, an employee counts as promotable. */
  readonly manuals: number;
}

/** Employees with equal values keep their order, in whichever direction the list is sorted. */
export const sortStaff = <Employee extends HiredEmployee>(
  employees: readonly Employee[],
  { sortBy, sortDir, manuals }: Order,
): Employee[] => {
  const { compare } = new Intl.Collator(getIntlLocale());
  const compareKey = (a: Employee, b: Employee): number =>
    sortBy === 'name'
      ? compare(getEmpName(a) ?? '', getEmpName(b) ?? '')
      : measure(a, sortBy, manuals) - measure(b, sortBy, manuals);
  return employees.toSorted((a, b) => (sortDir === 'asc' ? compareKey(a, b) : compareKey(b, a)));
};
