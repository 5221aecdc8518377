import type { TransactionRow } from '../../../rules/records/ledger.ts';
import { useFleetValue, useNetWorth } from '../../state/companyWorthLoansAndRent.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { CloseButton } from '../../widgets/CloseButton.tsx';
import { Dialog } from '../../widgets/Dialog.tsx';
import { closeCompanyDialog } from '../shownCompanyDialog.ts';
import './assetDialog.css';
import { useAssetDialog } from './assetDialogStore.ts';
import { BalanceChart } from './BalanceChart.tsx';
import { TransactionList } from './TransactionList.tsx';
import { WeeklySettlementTable } from './WeeklySettlementTable.tsx';

const signed = (amount: number): string => (amount >= 0 ? 'success' : 'error');

const Cards = () => {
  const balance = usePlayerStore((player) => player.balance);
  const netWorth = useNetWorth();
  const card = useAssetDialog((dialog) => dialog.card);
  return (
    <div className="asset-cards">
      <button type="button" aria-pressed={card === 'cash'} onClick={() => useAssetDialog.setState({ card: 'cash' })}>
        <small>{t('cp_cash_balance')}</small>
        <strong>{dollars(balance)}</strong>
      </button>
      <button type="button" aria-pressed={card === 'net'} onClick={() => useAssetDialog.setState({ card: 'net' })}>
        <small>{t('cp_net_worth')}</small>
        <strong className={signed(netWorth)}>{dollars(netWorth)}</strong>
      </button>
    </div>
  );
};

const Chart = () => {
  const isEmpty = useAssetDialog(({ rows, net }) => rows.length === 0 && net.daily.length === 0);
  const isExpanded = useAssetDialog((dialog) => dialog.isExpanded);
  const step = useAssetDialog((dialog) => dialog.step);
  const points = useAssetDialog((dialog) => dialog[dialog.card][step]);
  if (isEmpty) return null;
  return (
    <section>
      <div className="choices">
        {isExpanded &&
          (['daily', 'weekly'] as const).map((each) => (
            <button key={each} type="button" aria-pressed={each === step} onClick={() => useAssetDialog.setState({ step: each })}>
              {t(`cp_chart_${each}`)}
            </button>
          ))}
        <button
          type="button"
          className="fold"
          aria-expanded={isExpanded}
          onClick={() => useAssetDialog.setState({ isExpanded: !isExpanded })}
        >
          {t(isExpanded ? 'cp_chart_collapse' : 'cp_chart_expand')}
        </button>
      </div>
      {isExpanded && points.length > 0 && <BalanceChart points={points} />}
      {isExpanded && points.length === 0 && <p className="balance-chart none">{t('cp_tx_empty')}</p>}
    </section>
  );
};

const NetWorthBreakdown = () => {
  const isVisible = useAssetDialog(({ card }) => card === 'net');
  const { balance, loanAmount } = usePlayerStore();
  const fleetValue = useFleetValue();
  const netWorth = useNetWorth();
  if (!isVisible) return null;
  return (
    <dl>
      <dt>{t('cp_nw_breakdown_cash')}</dt>
      <dd>{dollars(balance)}</dd>
      <dt>{t('cp_nw_breakdown_aircraft')}</dt>
      <dd>{dollars(fleetValue)}</dd>
      <dt>{t('cp_balance_loan')}</dt>
      <dd className={loanAmount > 0 ? 'error' : ''}>{loanAmount > 0 ? `-${dollars(loanAmount)}` : t('cp_none')}</dd>
      <dt>{t('cp_nw_breakdown_total')}</dt>
      <dd className={signed(netWorth)}>{dollars(netWorth)}</dd>
    </dl>
  );
};

const Missions = () => {
  const rows = useAssetDialog((dialog) => dialog.rows);
  const earn = (isCounted: (row: TransactionRow) => boolean) => {
    const counted = rows.filter(isCounted);
    return { count: counted.length, sum: counted.reduce((sum, { amount }) => sum + amount, 0) };
  };
  const own = earn(({ type }) => type === 'MISSION_REWARD' || type === 'MISSION');
  const crews = earn(({ type }) => type === 'AI_MISSION_REWARD');
  const all = { count: own.count + crews.count, sum: own.sum + crews.sum };
  return (
    <div className="asset-cards missions">
      {(
        [
          ['cp_mission_player', own],
          ['cp_ai_autoflight', crews],
          ['cp_total_mission', all],
        ] as const
      ).map(([label, { count, sum }]) => (
        <div key={label}>
          <small>{t(label)}</small>
          <strong>
            {formatNumber(count)}
            {t('cp_cnt_unit')} <span className="success">(+{dollars(sum)})</span>
          </strong>
          {label !== 'cp_total_mission' && (
            <small>{fill(t('cp_avg_per'), { n: formatNumber(count > 0 ? Math.round(sum / count) : 0) })}</small>
          )}
        </div>
      ))}
    </div>
  );
};

/** Shows the company's cash and net worth, its income and expenses, and its weekly settlements. */
export const AssetDialog = () => {
  const half = useAssetDialog((dialog) => dialog.half);
  return (
    <Dialog label={t('cp_asset_title')} className="assets" onDismiss={closeCompanyDialog}>
      <header>
        <h2>{t('cp_asset_title')}</h2>
        <div className="tabs" role="tablist">
          {(['balance', 'settle'] as const).map((each) => (
            <button
              key={each}
              type="button"
              role="tab"
              aria-selected={each === half}
              onClick={() => useAssetDialog.setState({ half: each })}
            >
              {t(`cp_subtab_${each}`)}
            </button>
          ))}
        </div>
        <CloseButton onClick={closeCompanyDialog} />
      </header>
      <div className="books">
        {half === 'settle' ? (
          <WeeklySettlementTable />
        ) : (
          <>
            <Cards />
            <Chart />
            <NetWorthBreakdown />
            <Missions />
            <TransactionList />
          </>
        )}
      </div>
    </Dialog>
  );
};
