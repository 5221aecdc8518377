import { getAssignedHrSkillValue } from '../../../rules/staff/assignedHrStaff.ts';
import { useOfficeRent } from '../../state/companyWorthLoansAndRent.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { fill, joinSentences, t } from '../../texts/texts.ts';
import {
  canUpgrade,
  findNextOfficeUpgrade,
  findOfficeByLevel,
  officeDescription,
  officeName,
  openOfficeUpgradeDialog,
} from './officeUpgrade.ts';

const Present = () => {
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const used = usePlayerStore(({ aircraft }) => aircraft.length);
  const bonus = useStaffStore(({ employees }) => getAssignedHrSkillValue(employees, 'H09'));
  const rentOf = useOfficeRent();
  const office = findOfficeByLevel(officeLevel);
  if (!office) return null;
  const rent = rentOf(officeLevel);
  const capacity = office.capacityUnits + bonus;
  return (
    <>
      <div className="office">
        <p className="headline">
          <strong>
            {office.emoji} {officeName(office)}
          </strong>
          <span className="badge">{t('cp_current_badge')}</span>
        </p>
        <p className={used > capacity ? 'error' : ''}>
          {t('cp_office_capacity')}{' '}
          <b>
            {used} / {capacity}
          </b>
          {bonus > 0 && ` (+${bonus})`}
        </p>
        <small>
          {joinSentences(
            officeDescription(office),
            rent > 0 ? fill(t('cp_rent_weekly'), { n: formatNumber(rent) }) : t('cp_rent_free'),
          )}
        </small>
      </div>
      <img className="view" src={office.bgImage} alt="" />
    </>
  );
};

const Next = () => {
  const upgrade = findNextOfficeUpgrade(usePlayerStore());
  const rentOf = useOfficeRent();
  if (!upgrade) return <p className="success">{t('cp_office_max')}</p>;
  const { next, cost, required, hasLevel, hasFunds, hasReputation } = upgrade;
  const label = hasLevel && !hasFunds ? 'cp_no_balance' : 'cp_upgrade_btn';
  return (
    <div className="office next">
      <p className="headline">
        <strong>
          {next.emoji} {officeName(next)}
        </strong>
        <span className="badge">{t('cp_office_next_badge')}</span>
      </p>
      <small>{joinSentences(officeDescription(next), fill(t('cp_rent_weekly'), { n: formatNumber(rentOf(next.level)) }))}</small>
      <dl>
        <dt>{t('cp_upgrade_cost_lbl')}</dt>
        <dd className={hasFunds ? '' : 'warning'}>{dollars(cost)}</dd>
        {required && (
          <>
            <dt>{t('cp_office_rep_required')}</dt>
            <dd className={hasReputation ? '' : 'warning'}>{fill(t('cp_office_rep_at_least'), { grade: required.grade })}</dd>
          </>
        )}
      </dl>
      <footer>
        <p className={hasLevel ? 'success' : 'hint'}>
          {fill(t(hasLevel ? 'cp_lv_met' : 'cp_lv_need'), { lv: next.requiredLevel })}
        </p>
        <button type="button" className="primary" disabled={!canUpgrade(upgrade)} onClick={openOfficeUpgradeDialog}>
          {t(label)}
        </button>
      </footer>
    </div>
  );
};

export const OfficeCard = () => (
  <section className="company-card">
    <header>
      <h2>{t('cp_office_title')}</h2>
    </header>
    <Present />
    <Next />
  </section>
);
