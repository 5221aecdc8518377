/** Takes out and repays loans. The page limits the amount that the player can type, but only the server can grant a loan. */
import { create } from 'zustand';
import type { ServerAnswerForSettle } from '../../../bridge/channelDeclarations.ts';
import type { V1Failure, V1Success } from '../../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../../rules/records/server/calls.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import { bookCash } from '../../state/cashBook.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { isServerReady } from '../../state/serverAndSimulatorStatus.ts';
import { settleAndExplainFailure } from '../../state/serverAnswers.ts';
import { t } from '../../texts/texts.ts';

type Section = 'borrow' | 'repay';

interface Loans {
  /** The amounts that the player has typed, only digits. */
  readonly borrow: string;
  readonly repay: string;
  /** What the player is asked to confirm. */
  readonly confirming: 'borrow' | 'part' | 'full' | null;
  readonly message: { readonly section: Section; readonly ok: boolean; readonly text: string } | null;
  readonly isBusy: boolean;
}

const atRest = { borrow: '', repay: '', confirming: null, message: null } as const;

export const useLoanDialog = create<Loans>(() => ({ ...atRest, isBusy: false }));

/** Clears the dialog, so that an amount typed in one game doesn't appear in another. */
export const clearLoanDialogFields = (): void => useLoanDialog.setState(atRest);

const SHOWN_MS = 2500;
let fading: ReturnType<typeof setTimeout> | undefined;

const tell = (section: Section, ok: boolean, text: string): void => {
  clearTimeout(fading);
  useLoanDialog.setState({ message: { section, ok, text } });
  fading = setTimeout(() => useLoanDialog.setState({ message: null }), SHOWN_MS);
};

type Lent = ServerReplyData<'POST /v1/economy/loan/borrow'>;

export const receiveLoanAnswer = async (data: Lent, answer: V1Success<Lent>): Promise<void> => {
  usePlayerStore.getState().applyServerEconomy(data.economy);
  await bookCash(answer, { type: 'LOAN_TAKEN', amount: data.loan.amount });
};

type Repaid = ServerReplyData<'POST /v1/economy/loan/repay'>;

export const receiveRepaymentAnswer = async (data: Repaid, answer: V1Success<Repaid>): Promise<void> => {
  usePlayerStore.getState().applyServerEconomy(data.economy);
  const type = data.economy.loan_amount > 0 ? 'LOAN_REPAID_PARTIAL' : 'LOAN_REPAID';
  await bookCash(answer, { type, amount: -data.loan.amount });
};

/** Sends one request at a time, so that a loan and a repayment can't be under way together. */
const act = async <Data extends Lent>(
  section: Section,
  send: () => ServerAnswerForSettle<Data>,
  receive: (data: Data, answer: V1Success<Data>) => Promise<void>,
): Promise<void> => {
  if (!isServerReady() || useLoanDialog.getState().isBusy) return;
  useLoanDialog.setState({ isBusy: true });
  const prefix = section === 'borrow' ? 'cp_loan' : 'cp_repay';
  // Status 0 means that the request never reached the server, so the message must not say that the amount was wrong.
  const failed = ({ status }: V1Failure) => t(status === 0 ? 'ans_not_now' : `${prefix}_err`);
  const reason = await settleAndExplainFailure(send(), receive, failed).finally(() => useLoanDialog.setState({ isBusy: false }));
  if (reason) return tell(section, false, reason);
  // Clears the amount even if the server hasn't answered yet. Otherwise another click could take out a second loan.
  useLoanDialog.setState({ [section]: '', confirming: null });
  if (reason !== null) return;
  playSfx('/sounds/ui/sell_item.mp3');
  tell(section, true, t(`${prefix}_ok`));
};

/** `wish` is the amount in dollars. */
export const handleLoan = async (wish: number): Promise<void> => {
  if (wish > 0) await act('borrow', () => window.v1API.loanBorrow(wish), receiveLoanAnswer);
};

export const handleRepay = async (full: boolean): Promise<void> => {
  const { loanAmount, balance } = usePlayerStore.getState();
  const wish = full ? loanAmount : Number(useLoanDialog.getState().repay);
  if (wish <= 0) return;
  // Without money there is nothing to repay the loan with.
  if (balance <= 0) return tell('repay', false, t('cp_repay_err'));
  await act('repay', () => window.v1API.loanRepay(wish), receiveRepaymentAnswer);
};
