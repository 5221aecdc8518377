/** Gives a movement of money that the main process has booked its type and its words. */
import type { ServerEconomy } from '../../rules/records/server/company.ts';
import type { V1Success } from '../../rules/records/server/result.ts';
import { grouped } from '../texts/amounts.ts';

interface CashEntry {
  readonly type: 'HUB_TRANSFER' | 'OFFICE_UPGRADE' | 'LOAN_TAKEN' | 'LOAN_REPAID' | 'LOAN_REPAID_PARTIAL';
  /** Income positive. */
  readonly amount: number;
  readonly description?: string;
}

export const bookCash = (
  { requestId, data }: V1Success<{ readonly economy: ServerEconomy }>,
  { type, amount, description = `$${grouped(Math.abs(amount))}` }: CashEntry,
): void => {
  const source_key = requestId ? `request:${requestId}` : null;
  const created_at = new Date().toISOString();
  const entry = { source_key, type, amount, balance_after: data.economy.balance, description, created_at };
  window.flightLogAPI.addTransaction(entry).catch((error) => console.warn('[company] ledger', error));
};
