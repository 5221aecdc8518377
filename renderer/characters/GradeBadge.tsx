import type { HiredEmployee } from '../../rules/records/staff.ts';
import { getGradeBadgeColorKey, LAST_TIER } from '../../rules/staff/promotion.ts';
import { GRADE_COLOR } from '../looks/gradeColors.ts';
import './gradeBadge.css';

/** The colour of a grade; of the next one after the last promotion. */
export const badgeColor = ({ grade, enhancement_tier }: Pick<HiredEmployee, 'grade' | 'enhancement_tier'>): string =>
  GRADE_COLOR[getGradeBadgeColorKey(grade, enhancement_tier >= LAST_TIER)];

export const GradeBadge = ({ employee }: { readonly employee: Pick<HiredEmployee, 'grade' | 'enhancement_tier'> }) => (
  <b className="grade-badge" style={{ background: badgeColor(employee) }}>
    {employee.grade}
  </b>
);
