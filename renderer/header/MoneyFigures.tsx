import { getReputationGrade } from '../../rules/company/reputation.ts';
import { useOfficeRent } from '../state/companyWorthLoansAndRent.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { dollars, formatNumber } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import { useUtcClock } from '../time/useCurrentMinute.ts';
import { estimateWeeklyExpense, formatExpense, getCountdownToSettlement } from './hudFigures.ts';
import { LabelledFigure } from './LabelledFigure.tsx';
import { RewardEventBadge } from './RewardMultiplierBadge.tsx';
import { useRewardEventBadges } from './useRewardMultiplierBadges.ts';

const WeeklyExpense = () => {
  const { loanAmount, reputation, nextSettlementAt, officeLevel } = usePlayerStore();
  const { employees } = useStaffStore();
  const officeRent = useOfficeRent()(officeLevel);
  const grade = getReputationGrade(reputation);
  // Renders this component again each minute, because it shows the time that is left until the weekly settlement.
  useUtcClock();
  return (
    <LabelledFigure label={t('hud_weekly_expense')} isTall>
      {formatExpense(estimateWeeklyExpense({ loanAmount, grade, employees, officeRent }))}
      <small>{getCountdownToSettlement(nextSettlementAt)}</small>
    </LabelledFigure>
  );
};

const Balance = () => {
  const { balance } = usePlayerStore();
  const { cash } = useRewardEventBadges();
  return (
    <div className="balance">
      <LabelledFigure label={t('hud_cash')}>
        {dollars(balance)}
        <RewardEventBadge axis="cash" badge={cash} />
      </LabelledFigure>
    </div>
  );
};

const Miles = () => {
  const { specialCurrency } = usePlayerStore();
  return (
    <b className="miles" title={t('hud_contract_mile')}>
      <img src="/images/icons/menu/milieage.png" alt={t('hud_contract_mile')} />
      {formatNumber(specialCurrency)}
    </b>
  );
};

/** Shows what money the company has, and what the week will cost. */
export const MoneyFigures = () => (
  <section className="money">
    <WeeklyExpense />
    <Balance />
    <Miles />
  </section>
);
