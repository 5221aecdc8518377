/** Holds the data of the dialog for the company's money, and reads it again whenever the dialog opens. */
import { create } from 'zustand';
import type { SettlementRow, TransactionRow } from '../../../rules/records/ledger.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { openCompanyDialog } from '../shownCompanyDialog.ts';
import { type BalanceSeries, computeCashHistory, computeNetWorthHistory, sortNewestFirst } from './balanceSeries.ts';

export type TransactionFilter = 'all' | 'income' | 'expense';
export const ROWS_PER_PAGE = 50;
const SETTLEMENTS = 8;

interface Assets {
  readonly half: 'balance' | 'settle';
  readonly card: 'cash' | 'net';
  readonly step: keyof BalanceSeries;
  readonly isExpanded: boolean;
  readonly filter: TransactionFilter;
  /** How many transactions are shown. */
  readonly shown: number;
  readonly isLoading: boolean;
  /** Newest first, like `settlements`. */
  readonly rows: readonly TransactionRow[];
  readonly cash: BalanceSeries;
  readonly net: BalanceSeries;
  readonly settlements: readonly SettlementRow[];
}

const nothing: BalanceSeries = { daily: [], weekly: [] };

export const useAssetDialog = create<Assets>(() => ({
  half: 'balance',
  card: 'cash',
  step: 'daily',
  isExpanded: true,
  filter: 'all',
  shown: ROWS_PER_PAGE,
  isLoading: false,
  rows: [],
  cash: nothing,
  net: nothing,
  settlements: [],
}));

export const setTransactionFilter = (filter: TransactionFilter): void =>
  useAssetDialog.setState({ filter, shown: ROWS_PER_PAGE });

const nextTask = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));

/**
 * Waits for the rows, and stores what `reckon` computes from them. If the rows can't be read, the dialog keeps its earlier data.
 */
const read = async <Rows>(rows: Promise<Rows>, reckon: (rows: Rows) => Partial<Assets>): Promise<void> => {
  try {
    // A long career has many rows. So each step is a task of its own, and the page can react to the player between the steps.
    const read = await rows;
    await nextTask();
    const reckoned = reckon(read);
    await nextTask();
    useAssetDialog.setState(reckoned);
  } catch (error) {
    console.warn('[assets]', error);
  }
};

const readTransactions = async (): Promise<readonly TransactionRow[]> => {
  const stored = await window.flightLogAPI.getTransactions();
  await nextTask();
  return sortNewestFirst(stored);
};

export const openAssetDialog = (): void => {
  const { flightLogAPI } = window;
  openCompanyDialog('assets');
  useAssetDialog.setState({ half: 'balance', filter: 'all', shown: ROWS_PER_PAGE, isLoading: true });
  void read(readTransactions(), (rows) => ({
    rows,
    cash: computeCashHistory(rows, usePlayerStore.getState().balance),
  })).then(() => useAssetDialog.setState({ isLoading: false }));
  void read(flightLogAPI.getNetWorthHistory(), (rows) => ({ net: computeNetWorthHistory(rows) }));
  void read(flightLogAPI.getSettlements(SETTLEMENTS), (settlements) => ({ settlements }));
};
