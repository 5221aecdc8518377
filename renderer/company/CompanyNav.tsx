import { hasRecruiter } from '../../rules/company/hrEmployeeSeating.ts';
import { hubStaffSeatCount } from '../../rules/company/hubStaffSeats.ts';
import type { EmployeeRole } from '../../rules/records/staff.ts';
import { openRecruitmentDialog } from '../state/gameDialogs.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { changeTab } from '../state/tabsAndSubScreens.ts';
import { dollars, formatNumber } from '../texts/amounts.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { openAssetDialog } from './assets/assetDialogStore.ts';
import { useHubStaff } from './assignments/hubSeatAssignment.ts';
import { openAssignmentDialog, openCompanyDialog } from './shownCompanyDialog.ts';
import './companyNav.css';
import { useLoanTerms } from '../state/companyWorthLoansAndRent.ts';

const menu = '/images/icons/menu';

const Recruitment = () => {
  const hubs = usePlayerStore(({ hubIcaos }) => hubIcaos);
  const canRecruit = useStaffStore(({ employees }) => hasRecruiter(employees, hubs));
  return (
    <button type="button" className={canRecruit ? '' : 'dimmed'} onClick={openRecruitmentDialog}>
      <img src={`${menu}/recruit.png`} alt="" />
      <span>
        <strong>{t('cp_recruit_label')}</strong>
      </span>
    </button>
  );
};

const Staff = () => {
  const employees = useStaffStore((staff) => staff.employees);
  const best = employees.filter(({ grade }) => grade === 'SSR').length;
  return (
    <button type="button" data-leads-to="staff" onClick={() => changeTab('staff')}>
      <img src={`${menu}/myinfo.png`} alt="" />
      <span>
        <strong>{t('cp_staff_mgmt')}</strong>
        <small>{fill(t('cp_staff_employed'), { n: employees.length })}</small>
        {best > 0 && <small className="gold">✦ {fill(t('cp_ssrcount'), { n: best })}</small>}
      </span>
    </button>
  );
};

const Assignments = () => {
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const { employees, mechanics, dispatcher, clerks } = useHubStaff();
  const pilots = employees.filter(({ role }) => role === 'PILOT');
  const seated = pilots.filter(({ assigned_aircraft_id }) => assigned_aircraft_id !== null).length;
  const counters: Readonly<Record<EmployeeRole, readonly [text: TextKey, n: number, max: number]>> = {
    PILOT: ['cp_pilot_stat', seated, pilots.length],
    MECHANIC: ['cp_mech_stat', mechanics.length, hubStaffSeatCount('MECHANIC', officeLevel)],
    DISPATCHER: ['cp_dispatcher_stat', dispatcher ? 1 : 0, 1],
    HR: ['cp_hr_stat', clerks.length, hubStaffSeatCount('HR', officeLevel)],
  };
  return (
    <button type="button" onClick={openAssignmentDialog}>
      <img src={`${menu}/mission.png`} alt="" />
      <span>
        <strong>{t('cp_assign_btn')}</strong>
        <span className="counters">
          {Object.values(counters).map(([text, n, max]) => (
            <small key={text} className={n === 0 ? 'error' : ''}>
              {fill(t(text), { n, max, a: n, t: max })}
            </small>
          ))}
        </span>
      </span>
    </button>
  );
};

const Assets = () => {
  const { balance, loanAmount } = usePlayerStore();
  return (
    <button type="button" onClick={openAssetDialog}>
      <i aria-hidden>💰</i>
      <span>
        <strong>{t('cp_asset_nav')}</strong>
        <small>{dollars(balance)}</small>
        <small className={loanAmount > 0 ? 'error' : 'success'}>
          {loanAmount > 0 ? t('cp_loan_active_sub') + formatNumber(loanAmount) : t('cp_loan_none')}
        </small>
      </span>
    </button>
  );
};

const Loans = () => {
  const loanAmount = usePlayerStore((player) => player.loanAmount);
  const { weeklyInterestRate, totalLimit } = useLoanTerms();
  const rate = fill(t('cp_loan_interest_sub'), { rate: (weeklyInterestRate * 100).toFixed(1) });
  return (
    <button type="button" onClick={() => openCompanyDialog('loans')}>
      <i aria-hidden>🏦</i>
      <span>
        <strong>{t('cp_loan_nav')}</strong>
        {loanAmount > 0 ? (
          <small className="error">
            {t('cp_loan_status_pre')}
            {formatNumber(loanAmount)} · {rate}
          </small>
        ) : (
          <small>
            {t('cp_loan_none')}
            {t('cp_loan_limit_pre')}
            {formatNumber(totalLimit)}
          </small>
        )}
      </span>
    </button>
  );
};

/** Shows the buttons for the company's staff and money. */
export const CompanyNav = () => (
  <nav className="company-nav">
    <h2>{t('cp_nav_group_staff')}</h2>
    <div className="people">
      <Recruitment />
      <Staff />
      <Assignments />
    </div>
    <h2>{t('cp_nav_group_finance')}</h2>
    <div>
      <Assets />
      <Loans />
    </div>
  </nav>
);
