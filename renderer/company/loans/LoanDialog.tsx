import type { ReactNode } from 'react';
import { useLoanTerms } from '../../state/companyWorthLoansAndRent.ts';
import { isWishOpen, useOpenRequests } from '../../state/openRequests.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useEconomyEnabled, useServerOnline } from '../../state/serverAndSimulatorStatus.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { CloseButton } from '../../widgets/CloseButton.tsx';
import { Dialog } from '../../widgets/Dialog.tsx';
import { closeCompanyDialog } from '../shownCompanyDialog.ts';
import { AmountField } from './AmountField.tsx';
import './loans.css';
import { handleLoan, handleRepay, useLoanDialog } from './loans.ts';

const calls = ['POST /v1/economy/loan/borrow', 'POST /v1/economy/loan/repay'] as const;

const useLoanLock = () => {
  const isOnline = useServerOnline();
  const isReady = useEconomyEnabled();
  const isBusy = useLoanDialog((dialog) => dialog.isBusy);
  // The buttons are locked while a request is open, because another click would take out a second loan.
  const isAsked = useOpenRequests((open) => calls.some((call) => isWishOpen(open, call)));
  const hint = (!isOnline && t('srv_action_locked')) || (isAsked && t('ans_missing')) || undefined;
  return { isLocked: !isReady || isBusy || hint !== undefined, hint };
};

interface QuestionProps {
  /** What the player is asked to confirm: a loan, or repaying a part or all of it. */
  readonly kind: 'borrow' | 'part' | 'full';
  readonly isOffered: boolean;
  readonly label: string;
  readonly isPossible?: boolean;
  readonly onConfirm: () => void;
}

/** Shows a button that asks for confirmation before it does anything. */
const Question = ({ kind, isOffered, label, isPossible = true, onConfirm }: QuestionProps) => {
  const confirming = useLoanDialog((dialog) => dialog.confirming);
  const { isLocked, hint } = useLoanLock();
  if (confirming === kind) {
    return (
      <>
        <button type="button" className="quiet" onClick={() => useLoanDialog.setState({ confirming: null })}>
          {t('cp_cancel')}
        </button>
        <button type="button" className="primary" disabled={isLocked} title={hint} onClick={onConfirm}>
          {t('cp_ok')}
        </button>
      </>
    );
  }
  if (!isOffered) return null;
  return (
    <button
      type="button"
      className="quiet"
      disabled={isLocked || !isPossible}
      title={hint}
      onClick={() => useLoanDialog.setState({ confirming: kind })}
    >
      {label}
    </button>
  );
};

const Message = ({ section }: { readonly section: 'borrow' | 'repay' }) => {
  const message = useLoanDialog((dialog) => dialog.message);
  if (message?.section !== section) return null;
  return (
    <p className={message.ok ? 'success' : 'error'} role="status">
      {message.text}
    </p>
  );
};

const Borrow = () => {
  const { maxAdditional, weeklyInterestRate } = useLoanTerms();
  const typed = useLoanDialog((dialog) => dialog.borrow);
  const { isLocked, hint } = useLoanLock();
  // The company's credit limit might have fallen since the player typed the amount.
  const wish = Math.min(Number(typed), maxAdditional);
  return (
    <section>
      <h3>{t('cp_loan_section')}</h3>
      <div>
        <AmountField
          label={t('cp_loan_section')}
          placeholder={hint ?? t('cp_loan_placeholder')}
          digits={typed && String(wish)}
          most={maxAdditional}
          disabled={isLocked}
          onChange={(borrow) => useLoanDialog.setState({ borrow, confirming: null })}
        />
        <Question kind="borrow" isOffered={wish > 0} label={t('cp_apply')} onConfirm={() => void handleLoan(wish)} />
      </div>
      {wish > 0 && (
        <p className="hint">
          {t('cp_loan_preview')}
          {formatNumber(Math.round(wish * weeklyInterestRate))}
        </p>
      )}
      <Message section="borrow" />
    </section>
  );
};

const Repay = () => {
  const { balance, loanAmount } = usePlayerStore();
  const typed = useLoanDialog((dialog) => dialog.repay);
  const confirming = useLoanDialog((dialog) => dialog.confirming);
  const { isLocked, hint } = useLoanLock();
  return (
    <section>
      <h3>{t('cp_repay_section')}</h3>
      <div>
        <AmountField
          label={t('cp_repay_section')}
          placeholder={hint ?? t('cp_repay_partial')}
          digits={typed}
          disabled={isLocked}
          onChange={(repay) => useLoanDialog.setState({ repay, confirming: null })}
        />
        <Question
          kind="part"
          isOffered={Number(typed) > 0 && confirming !== 'full'}
          label={t('cp_repay_partial')}
          onConfirm={() => void handleRepay(false)}
        />
      </div>
      <div>
        <Question
          kind="full"
          isOffered
          isPossible={balance >= loanAmount}
          label={`${t('cp_repay_full_pre')}${formatNumber(loanAmount)})`}
          onConfirm={() => void handleRepay(true)}
        />
        {balance < loanAmount && <p className="error">{t('cp_repay_fail')}</p>}
      </div>
      <Message section="repay" />
    </section>
  );
};

const Figures = ({ lender, rate }: { readonly lender: string; readonly rate: string }) => {
  const { balance, loanAmount } = usePlayerStore();
  const terms = useLoanTerms();
  const lines: readonly (readonly [label: string, value: ReactNode, className?: string])[] = [
    [t('cp_balance_cur'), dollars(balance)],
    [t('cp_balance_loan'), loanAmount > 0 ? `-${dollars(loanAmount)}` : t('cp_none'), loanAmount > 0 ? 'warning' : ''],
    [t('cp_net_worth'), dollars(terms.netAssets)],
    [t('cp_loan_lender'), lender],
    [t('cp_weekly_rate'), `${rate}%`],
    [t('cp_asset_aircraft'), dollars(terms.aircraftAssetValue)],
    [t('cp_loan_capacity'), dollars(terms.totalLimit)],
    [t('cp_loan_available'), terms.maxAdditional > 0 ? dollars(terms.maxAdditional) : t('cp_loan_over')],
  ];
  return (
    <dl>
      {lines.map(([label, value, className]) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd className={className}>{value}</dd>
        </div>
      ))}
      {loanAmount > 0 && (
        <div>
          <dt>{t('cp_weekly_interest')}</dt>
          <dd className="warning">-{dollars(terms.weeklyInterest)}</dd>
        </div>
      )}
    </dl>
  );
};

export const LoanDialog = () => {
  const { grade, weeklyInterestRate, maxAdditional } = useLoanTerms();
  const hasLoan = usePlayerStore(({ loanAmount }) => loanAmount > 0);
  const rate = (weeklyInterestRate * 100).toFixed(1);
  const lender = t(`cp_lender_${grade}`);
  return (
    <Dialog label={t('cp_loan_title')} className="loans" onDismiss={closeCompanyDialog}>
      <header>
        <div>
          <h2>{t('cp_loan_title')}</h2>
          <p className="hint">
            {lender} · {fill(t('cp_loan_interest_sub'), { rate })}
          </p>
        </div>
        <CloseButton onClick={closeCompanyDialog} />
      </header>
      <Figures lender={lender} rate={rate} />
      {maxAdditional > 0 && <Borrow />}
      {hasLoan && <Repay />}
    </Dialog>
  );
};
