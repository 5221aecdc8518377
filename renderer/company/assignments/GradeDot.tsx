import { badgeColor } from '../../characters/GradeBadge.tsx';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';

export const GradeDot = ({ employee }: { readonly employee: StaffRecord }) => (
  <b className="grade-dot" style={{ background: badgeColor(employee) }}>
    {employee.grade}
  </b>
);
