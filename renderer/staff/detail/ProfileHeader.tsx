import { GradeBadge } from '../../characters/GradeBadge.tsx';
import { tierStars } from '../../looks/employeeGradeColours.ts';
import { getStatusLabel, roleName } from '../../looks/staffLook.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { useEmployeeSelfIntroduction } from './useEmployeeSelfIntroduction.ts';

export const ProfileHeader = ({ employee }: { readonly employee: StaffRecord }) => {
  const { name, role, current_rating, status, current_level, enhancement_tier } = employee;
  const shownName = getEmpName(employee);
  const introduction = useEmployeeSelfIntroduction(employee);
  return (
    <header className="profile">
      <div>
        <h1>
          {shownName} {shownName !== name && <small>{name}</small>} <GradeBadge employee={employee} />
        </h1>
        <p className="level">
          Lv. {current_level} <b>{tierStars(enhancement_tier)}</b>
        </p>
      </div>
      <p className="chips">
        <span>{roleName(role)}</span>
        {role === 'PILOT' && current_rating && <span>{current_rating}</span>}
        <span className={status === 'ASSIGNED' ? '' : 'idle'}>{getStatusLabel(status)}</span>
      </p>
      {introduction && (
        <blockquote>
          <q>{introduction}</q>
        </blockquote>
      )}
    </header>
  );
};
