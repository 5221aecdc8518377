import { useEffect, useId, useRef, useState, useSyncExternalStore } from 'react';
import { gameProgressStorage } from '../../state/gameProgressStorage.ts';
import { dollars } from '../../texts/amounts.ts';
import { getIntlLocale } from '../../texts/language.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { ErrorBoundary } from '../../widgets/ErrorBoundary.tsx';
import { ExpenseIcon, type ExpenseKind } from './ExpenseIcon.tsx';
import {
  acknowledgeWeeklySettlementNotice,
  readWeeklySettlementNotices,
  type SettlementCosts,
  snapshot,
  subscribe,
  type WeeklySettlementReceipt,
} from './settlementNotices.ts';
import './settlementNotices.css';

const amountOf = (value: number): string => dollars(Math.abs(value));

/** Writes an expense with a minus sign, not with a hyphen. */
const debit = (value: number): string => (value === 0 ? '' : value > 0 ? '−' : '+') + amountOf(value);

const lines: readonly (readonly [icon: ExpenseKind, label: TextKey, amount: keyof SettlementCosts])[] = [
  ['rent', 'weekly_settlement_rent', 'rentFee'],
  ['salary', 'weekly_settlement_salary', 'salary'],
  ['interest', 'cp_tx_interest', 'interest'],
  ['landing', 'cp_tx_landing', 'landingFee'],
  ['lighting', 'cp_tx_lighting', 'lightingFee'],
  ['parking', 'cp_tx_parking', 'parkingFee'],
];

const Receipt = ({ receipt, epoch }: { readonly receipt: WeeklySettlementReceipt; readonly epoch: string | null }) => {
  const [hasFailed, setHasFailed] = useState(false);
  const confirm = useRef<HTMLButtonElement>(null);
  const totalId = useId();
  useEffect(() => confirm.current?.focus({ preventScroll: true }), []);
  const acknowledge = () => {
    try {
      acknowledgeWeeklySettlementNotice(receipt.id, epoch);
    } catch (error) {
      console.error('[Settlement] confirmation not saved', error);
      setHasFailed(true);
    }
  };
  const { settledAt, total, balance } = receipt;
  const date = new Date(settledAt).toLocaleDateString(getIntlLocale(), { year: 'numeric', month: 'short', day: 'numeric' });
  const isInDebt = balance < 0;
  return (
    <Dialog label={t('weekly_settlement_title')} describedBy={totalId} className="settlement-receipt">
      <header>
        <ExpenseIcon kind="receipt" />
        <div>
          <h2>{t('weekly_settlement_title')}</h2>
          <p className="hint">
            {t('weekly_settlement_date')} {date}
          </p>
        </div>
      </header>
      <div id={totalId} className="total">
        <small>{t('weekly_settlement_total')}</small>
        <strong>{debit(total)}</strong>
        <small>✓ {t('weekly_settlement_charged')}</small>
      </div>
      <h3>{t('weekly_settlement_expenses')}</h3>
      <ul>
        {lines.map(([icon, label, amount]) => (
          <li key={label}>
            <ExpenseIcon kind={icon} />
            {t(label)}
            <b>{debit(receipt[amount])}</b>
          </li>
        ))}
      </ul>
      <p className={isInDebt ? 'cash debt' : 'cash'}>
        {t('weekly_settlement_cash')}
        <b>
          {isInDebt && '−'}
          {amountOf(balance)}
        </b>
      </p>
      {isInDebt && <p className="debt">{t('weekly_settlement_negative')}</p>}
      {hasFailed && (
        <p className="error" role="alert">
          {t('weekly_settlement_confirm_error')}
        </p>
      )}
      <footer>
        <p className="hint">{t('weekly_settlement_note')}</p>
        <button ref={confirm} type="button" className="primary" onClick={acknowledge}>
          {t('mls_confirm')}
        </button>
      </footer>
    </Dialog>
  );
};

const readFirst = (): WeeklySettlementReceipt | undefined => {
  try {
    return readWeeklySettlementNotices().pending[0];
  } catch (error) {
    console.error('[Settlement] unreadable notice preserved', error);
    return undefined;
  }
};

/** Shows the receipts of settled weeks one after the other, on whatever screen the player is. */
export const WeeklySettlementNotices = () => {
  useSyncExternalStore(subscribe, snapshot);
  const receipt = readFirst();
  if (!receipt) return null;
  const epoch = gameProgressStorage.getEpoch();
  return (
    <ErrorBoundary
      key={receipt.id}
      name="settlement-receipt"
      as="dialog"
      onLeave={() => acknowledgeWeeklySettlementNotice(receipt.id, epoch)}
    >
      <Receipt receipt={receipt} epoch={epoch} />
    </ErrorBoundary>
  );
};
