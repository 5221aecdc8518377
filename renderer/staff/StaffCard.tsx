import { memo } from 'react';
import { MAX_LEVEL } from '../../rules/staff/experiencePerLevel.ts';
import { isEmployeePromotable } from '../../rules/staff/promotion.ts';
import { getOverdueMonths, weeklyPay } from '../../rules/staff/salaries.ts';
import { badgeColor, GradeBadge } from '../characters/GradeBadge.tsx';
import { tierStars } from '../looks/employeeGradeColours.ts';
import { toTintStyle } from '../looks/tintStyle.ts';
import type { StaffRecord } from '../state/employeeRowConversion.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { formatNumber } from '../texts/amounts.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { fill, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { EmployeeLocation } from './EmployeeLocation.tsx';
import './staffCard.css';
import { getStatusLabel, ROLE_ICON, roleName, smallCharImgSrc, xpPercent } from '../looks/staffLook.ts';
import { setSelectedEmployee } from './staffScreenState.ts';

type Props = { readonly employee: StaffRecord };

const Portrait = ({ employee }: Props) => {
  const picture = smallCharImgSrc(employee);
  return (
    <figure style={toTintStyle(badgeColor(employee))}>
      {picture ? <img src={picture} alt="" loading="lazy" decoding="async" /> : <i>{ROLE_ICON[employee.role]}</i>}
      <GradeBadge employee={employee} />
      {employee.enhancement_tier > 0 && <figcaption>{tierStars(employee.enhancement_tier)}</figcaption>}
    </figure>
  );
};

const Overdue = ({ employee: { last_paid_date } }: Props) => {
  const months = getOverdueMonths(last_paid_date, { now: getUtcNow() });
  return months > 0 && <span className="overdue-chip">{fill(t('stf_overdue_months'), { n: months })}</span>;
};

const Chips = ({ employee }: Props) => {
  const { role, current_rating, status } = employee;
  const isPromotable = usePlayerStore(({ trainingManual }) => isEmployeePromotable(employee, trainingManual));
  return (
    <p className="chips">
      <span>{roleName(role)}</span>
      {role === 'PILOT' && current_rating && <span>{current_rating}</span>}
      <span className={status === 'ASSIGNED' ? '' : 'idle'}>{getStatusLabel(status)}</span>
      {isPromotable && <span className="good">{t('stf_promote_available')}</span>}
    </p>
  );
};

/** Shows an employee at a glance. A click opens the details. */
export const StaffCard = memo(({ employee }: Props) => {
  const { employee_id, current_level, dup_cards } = employee;
  const percent = xpPercent(employee);
  const pay = weeklyPay(employee);
  return (
    <li>
      <button type="button" className="staff-card" onClick={() => setSelectedEmployee(employee_id)}>
        <Portrait employee={employee} />
        <div>
          <h3>
            <Overdue employee={employee} />
            {getEmpName(employee)} <small>Lv.{current_level}</small>
            {dup_cards > 0 && <small title={t('stf_card_owned')}>🎴 x{dup_cards}</small>}
          </h3>
          <Chips employee={employee} />
          <p className="whereabouts">
            <EmployeeLocation employee={employee} />
          </p>
          <footer>
            <meter min={0} max={100} value={percent} aria-label={`Lv.${current_level} XP`} />
            <small>{current_level >= MAX_LEVEL ? 'MAX' : `${percent}%`}</small>
            <strong>
              ${formatNumber(pay)}
              {t('stf_per_week')}
            </strong>
          </footer>
        </div>
      </button>
    </li>
  );
});
