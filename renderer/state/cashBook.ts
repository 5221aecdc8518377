/**
 * Adds income and expenses to the ledger. If the main process has already added an entry for the same money, that entry is kept,
 * and only gets a type and a description in the player's language.
 */

import { ledgerEntryKeyBuilders } from '../../rules/ledgerEntryKeyBuilders.ts';
import type { V1Success } from '../../rules/records/server/callResult.ts';
import type { ServerEconomy } from '../../rules/records/server/company.ts';
import { dollars } from '../texts/amounts.ts';
import { writeUntilDone } from './readAndWriteSave.ts';

interface CashEntry {
  readonly type: string;
  /** Dollars, positive for income. */
  readonly amount: number;
  /**
   * The text of the ledger entry. If missing, the text is the amount, such as "$5,000". An empty string keeps the text that the
   * main process has written.
   */
  readonly description?: string;
  /** The key of the ledger entry. If missing, the key is made from the `requestId` of the server's answer. */
  readonly key?: string | null;
}

/** Writes the entry into the ledger. If this fails, it is repeated until it succeeds, because the money is already booked. */
export const bookCash = async (
  { requestId, data }: Pick<V1Success<{ readonly economy: Pick<ServerEconomy, 'balance'> }>, 'requestId' | 'data'>,
  { type, amount, description = dollars(Math.abs(amount)), key }: CashEntry,
): Promise<void> => {
  const source_key = key ?? (requestId && ledgerEntryKeyBuilders.request(requestId));
  // Without a key, the main process couldn't find its own entry for this money, and would add a second one.
  if (!source_key) return;
  const created_at = new Date().toISOString();
  const entry = { source_key, type, amount, balance_after: data.economy.balance, description, created_at };
  await writeUntilDone(async () => {
    if (!(await window.flightLogAPI.addTransaction(entry))) throw new Error('NOT_WRITTEN');
  });
};
