/** Gives a movement of money that the main process has booked its type and its words, in the player's language. */
import { cashKeys } from '../../rules/cashKeys.ts';
import type { ServerEconomy } from '../../rules/records/server/company.ts';
import type { V1Success } from '../../rules/records/server/result.ts';
import { grouped } from '../texts/amounts.ts';

interface CashEntry {
  readonly type: string;
  /** Income positive. */
  readonly amount: number;
  /** Without any, the words of the main process stay. */
  readonly description?: string;
  /** Where not only the request names it. */
  readonly key?: string | null;
}

/** Never fails: the money has moved. */
export const bookCash = async (
  { requestId, data }: Pick<V1Success<{ readonly economy: Pick<ServerEconomy, 'balance'> }>, 'requestId' | 'data'>,
  { type, amount, description = `$${grouped(Math.abs(amount))}`, key }: CashEntry,
): Promise<void> => {
  const source_key = key ?? (requestId && cashKeys.request(requestId));
  // It would be a second row.
  if (!source_key) return;
  const created_at = new Date().toISOString();
  const entry = { source_key, type, amount, balance_after: data.economy.balance, description, created_at };
  await window.flightLogAPI.addTransaction(entry).catch((error) => console.warn('[ledger]', error));
};
