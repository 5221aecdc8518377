import { getGradeBadgeColorKey } from '../../../rules/staff/promotion.ts';
import { GRADE_COLOR } from '../../looks/gradeColors.ts';
import type { StaffRecord } from '../../state/employeeRecord.ts';

/** Where the last promotion shows in the colour. */
const LAST_TIER = 4;

export const GradeDot = ({ employee: { grade, enhancement_tier } }: { readonly employee: StaffRecord }) => (
  <b className="grade-dot" style={{ background: GRADE_COLOR[getGradeBadgeColorKey(grade, enhancement_tier >= LAST_TIER)] }}>
    {grade}
  </b>
);
