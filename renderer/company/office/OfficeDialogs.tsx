import { useEffect } from 'react';
import { OFFICE_LEVELS, type OfficeLevel } from '../../../rules/company/officeLevels.ts';
import { useOfficeRent } from '../../state/companyWorthLoansAndRent.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { dollars } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { ServerButton } from '../../widgets/ServerButton.tsx';
import { closeCompanyDialog, closeOfficeUpgradeNotice, useCompanyDialog } from '../shownCompanyDialog.ts';
import './officeDialogs.css';
import { canUpgrade, findNextOfficeUpgrade, handleUpgradeOffice, officeName, useOfficeUpgrade } from './officeUpgrade.ts';

interface Offices {
  readonly from: OfficeLevel;
  readonly to: OfficeLevel;
}

const Rent = ({ from, to }: Offices) => {
  const rentOf = useOfficeRent();
  return (
    <>
      <dt>{t('cp_office_up_rent')}</dt>
      <dd>
        {dollars(rentOf(from.level))} → {dollars(rentOf(to.level))}/{t('cp_per_week_unit')}
      </dd>
    </>
  );
};

export const OfficeUpgradeDialog = () => {
  const upgrade = findNextOfficeUpgrade(usePlayerStore());
  const { isBusy, error } = useOfficeUpgrade();
  const isOver = upgrade === null;
  useEffect(() => {
    if (isOver) closeCompanyDialog();
  }, [isOver]);
  if (!upgrade) return null;
  const { present, next, cost } = upgrade;
  const question = fill(t('cp_upgrade_confirm_q'), { name: officeName(next) });
  const capacity = { from: present.capacityUnits, to: next.capacityUnits, gain: next.capacityUnits - present.capacityUnits };
  return (
    <Dialog label={question} className="office-dialog" onDismiss={isBusy ? undefined : closeCompanyDialog}>
      <img src={next.bgImage} alt="" />
      <h2>{question}</h2>
      <p className="hint">
        Lv.{present.level} {officeName(present)} → Lv.{next.level} {officeName(next)}
      </p>
      <dl>
        <dt>{t('cp_office_capacity')}</dt>
        <dd>{fill(t('cp_office_capacity_change'), capacity)}</dd>
        <Rent from={present} to={next} />
        <dt>{t('cp_upgrade_cost_lbl')}</dt>
        <dd>-{dollars(cost)}</dd>
      </dl>
      {error && (
        <p className="error" role="alert">
          {error}
        </p>
      )}
      <footer>
        {/* biome-ignore lint/a11y/noAutofocus: the focus begins on the safe choice, which is to cancel */}
        <button type="button" className="quiet" autoFocus disabled={isBusy} onClick={closeCompanyDialog}>
          {t('cp_cancel')}
        </button>
        <ServerButton
          className="primary"
          wish="POST /v1/office/upgrade"
          disabled={isBusy || !canUpgrade(upgrade)}
          onClick={() => void handleUpgradeOffice()}
        >
          {t('cp_ok')}
        </ServerButton>
      </footer>
    </Dialog>
  );
};

const Upgraded = ({ from, to }: Offices) => (
  <Dialog label={t('cp_office_up_title')} className="office-dialog" onDismiss={closeOfficeUpgradeNotice}>
    <img src={to.bgImage} alt="" />
    <h2>🏢 {t('cp_office_up_title')}</h2>
    <p className="hint">
      {officeName(from)} → {officeName(to)}
    </p>
    <p>{fill(t('cp_office_up_sub'), { n: to.capacityUnits })}</p>
    <dl>
      <dt>{t('cp_office_capacity')}</dt>
      <dd>
        {from.capacityUnits} → {to.capacityUnits}
      </dd>
      <Rent from={from} to={to} />
      <dt>{t('cp_office_up_paid')}</dt>
      <dd>-{dollars(from.upgradeCost)}</dd>
    </dl>
    <footer>
      <button type="button" className="primary" onClick={closeOfficeUpgradeNotice}>
        {t('cp_ok')}
      </button>
    </footer>
  </Dialog>
);

/** Tells the player that the company has moved into a larger office. */
export const OfficeUpgradeNotice = () => {
  const upgraded = useCompanyDialog((state) => state.upgraded);
  const find = (level: number | undefined) => OFFICE_LEVELS.find((office) => office.level === level);
  const [from, to] = [find(upgraded?.from), find(upgraded?.to)];
  return from && to ? <Upgraded from={from} to={to} /> : null;
};
