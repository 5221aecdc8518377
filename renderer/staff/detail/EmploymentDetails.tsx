import type { ReactNode } from 'react';
import { getHiredSalary, getOverdueLoyaltyPenalty, getOverdueMonths } from '../../../rules/staff/salaries.ts';
import { formatAircraftLabel } from '../../looks/aircraftNames.ts';
import { formatHireDate, getStatusLabel } from '../../looks/staffLook.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { showPilotOnMap } from '../../state/placeToShowOnMap.ts';
import { formatNumber } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { getUtcNow } from '../../time/utcTime.ts';
import { formatWorkplace, useEmployeeAircraft } from '../EmployeeLocation.tsx';
import { useStaffScreenState } from '../staffScreenState.ts';

const seats = { CAPTAIN: '🟡 CAP', COPILOT: '🔵 FO' } as const;

const Overdue = ({ months }: { readonly months: number }) => {
  const isSevere = months >= 2;
  return (
    <div className={`overdue ${isSevere ? 'severe' : ''}`} role="status">
      <i aria-hidden>{isSevere ? '🚨' : '⚠️'}</i>
      <p>
        <b>{fill(t('stf_overdue_title'), { n: months })}</b>
        {fill(t('stf_overdue_penalty'), { n: getOverdueLoyaltyPenalty(months) })}
        {isSevere && t('stf_resign_risk_extra')}
      </p>
    </div>
  );
};

const Fact = ({ label, children }: { readonly label: string; readonly children: ReactNode }) => (
  <>
    <dt>{label}</dt>
    <dd>{children}</dd>
  </>
);

const Workplace = ({ employee }: { readonly employee: StaffRecord }) => {
  const aircraft = useEmployeeAircraft(employee);
  const { pilot_slot, role } = employee;
  return (
    <>
      <dt>
        {t('stf_label_location')}
        {role === 'PILOT' && (
          <button
            type="button"
            className="small"
            disabled={!aircraft}
            onClick={() => aircraft && showPilotOnMap(aircraft.id, useStaffScreenState.getState())}
          >
            {t('stf_location_btn')}
          </button>
        )}
      </dt>
      <dd>{aircraft ? `${formatAircraftLabel(aircraft)} ${pilot_slot ? seats[pilot_slot] : ''}` : formatWorkplace(employee)}</dd>
    </>
  );
};

/**
 * Shows where the employee works, what they earn and what they have flown. The salary from the contract is shown even while the
 * employee has no work and isn't paid.
 */
export const EmploymentDetails = ({ employee }: { readonly employee: StaffRecord }) => {
  const { role, status, hire_date, last_paid_date, total_flight_hours, mission_count } = employee;
  const overdue = getOverdueMonths(last_paid_date, { now: getUtcNow() });
  return (
    <section>
      <h3>{t('stf_section_status')}</h3>
      <dl>
        <Fact label={t('stf_label_status')}>{getStatusLabel(status)}</Fact>
        <Workplace employee={employee} />
        <Fact label={t('stf_label_hire_date')}>{formatHireDate(hire_date)}</Fact>
        <Fact label={t('stf_salary_label')}>
          ${formatNumber(getHiredSalary(employee))}
          {t('stf_per_week')}
        </Fact>
        {role === 'PILOT' && (
          <Fact label={t('stf_label_pilot_stats')}>
            {total_flight_hours.toFixed(1)} h ({mission_count}
            {t('hgr_unit_times')})
          </Fact>
        )}
      </dl>
      {overdue > 0 && <Overdue months={overdue} />}
    </section>
  );
};
