import type { EmployeeGrade } from '../../rules/records/staff.ts';

export const GRADE_COLOR: Readonly<Record<EmployeeGrade, string>> = {
  C: '#27ae60',
  R: '#4a90d9',
  SR: '#b57edc',
  SSR: '#f0a500',
};

/** One for each promotion. */
export const tierStars = (tier: number | undefined): string => '★'.repeat(tier ?? 0);
