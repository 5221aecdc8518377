/** Borrowing and paying back. The server decides; what the player may type is bound by the company's own reckoning. */
import { create } from 'zustand';
import { playSfx } from '../../hub/soundEffects.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { isServerReady } from '../../state/statusStores.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import { bookCash } from '../cashBook.ts';

type Section = 'borrow' | 'repay';

interface Loans {
  /** Digits only. */
  readonly borrow: string;
  readonly repay: string;
  /** What the player is asked to confirm. */
  readonly confirming: 'borrow' | 'part' | 'full' | null;
  readonly message: { readonly section: Section; readonly ok: boolean; readonly text: string } | null;
  readonly isBusy: boolean;
}

const atRest = { borrow: '', repay: '', confirming: null, message: null } as const;

export const useLoans = create<Loans>(() => ({ ...atRest, isBusy: false }));

/** What was typed in one game is no wish in another. */
export const resetLoans = (): void => useLoans.setState(atRest);

const SHOWN_MS = 2500;
let fading: ReturnType<typeof setTimeout> | undefined;

const tell = (section: Section, ok: boolean, text: TextKey): void => {
  clearTimeout(fading);
  useLoans.setState({ message: { section, ok, text: t(text) } });
  fading = setTimeout(() => useLoans.setState({ message: null }), SHOWN_MS);
};

/** Both kinds of call lock both halves of the dialog. */
const act = async (work: () => Promise<void>): Promise<void> => {
  if (!isServerReady() || useLoans.getState().isBusy) return;
  useLoans.setState({ isBusy: true });
  await work().finally(() => useLoans.setState({ isBusy: false }));
};

const finish = (section: Section): void => {
  playSfx('/sounds/ui/sell_item.mp3');
  useLoans.setState({ [section]: '', confirming: null });
  tell(section, true, `${section === 'borrow' ? 'cp_loan' : 'cp_repay'}_ok`);
};

/** Dollars. */
export const handleLoan = async (wish: number): Promise<void> => {
  if (wish <= 0) return;
  await act(async () => {
    const answer = await window.v1API.loanBorrow(wish).catch(() => null);
    if (!answer?.ok) return tell('borrow', false, 'cp_loan_err');
    const { economy, loan } = answer.data;
    usePlayerStore.getState().applyServerEconomy(economy);
    bookCash(answer, { type: 'LOAN_TAKEN', amount: loan.amount });
    finish('borrow');
  });
};

export const handleRepay = async (full: boolean): Promise<void> => {
  const wish = full ? usePlayerStore.getState().loanAmount : Number(useLoans.getState().repay);
  if (wish <= 0) return;
  await act(async () => {
    const answer = await window.v1API.loanRepay(wish).catch(() => null);
    if (!answer?.ok) return tell('repay', false, 'cp_repay_err');
    const { economy, loan } = answer.data;
    usePlayerStore.getState().applyServerEconomy(economy);
    bookCash(answer, { type: full ? 'LOAN_REPAID' : 'LOAN_REPAID_PARTIAL', amount: -loan.amount });
    finish('repay');
  });
};
