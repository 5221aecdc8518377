import type { EmployeeGrade } from '../../rules/records/staff.ts';

/** The colours of the employees' grades, light enough to be read on dark panels. */
export const GRADE_COLOR: Readonly<Record<EmployeeGrade, string>> = {
  C: '#27ae60',
  R: '#4a90d9',
  SR: '#b57edc',
  SSR: '#f0a500',
};

/** Returns one star for each promotion. */
export const tierStars = (tier: number | undefined): string => '★'.repeat(Math.min(4, Math.max(0, tier ?? 0)));
