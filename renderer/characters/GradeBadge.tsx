import type { HiredEmployee } from '../../rules/records/staff.ts';
import { getGradeBadgeColorKey, HIGHEST_PROMOTION_TIER } from '../../rules/staff/promotion.ts';
import { GRADE_COLOR } from '../looks/employeeGradeColours.ts';
import './gradeBadge.css';

/** Returns the colour of the employee's grade, or of the next grade for an employee at the highest promotion tier. */
export const badgeColor = ({ grade, enhancement_tier }: Pick<HiredEmployee, 'grade' | 'enhancement_tier'>): string =>
  GRADE_COLOR[getGradeBadgeColorKey(grade, enhancement_tier >= HIGHEST_PROMOTION_TIER)];

export const GradeBadge = ({ employee }: { readonly employee: Pick<HiredEmployee, 'grade' | 'enhancement_tier'> }) => (
  <b className="grade-badge" style={{ background: badgeColor(employee) }}>
    {employee.grade}
  </b>
);
